/*
 * Draws each form control in six situations, so that their looks can be compared row by row.
 * `rows` holds a function per control that draws it empty or filled, and `Fields` calls it once
 * for each situation, wrapped in a `Field` with a hint, an error or the disabled state. Text
 * controls keep their entry themselves, while the others get theirs from `Kept`. A last specimen
 * puts a few controls close together without a `Field`.
 */
import { type ReactNode, useState } from "react";
import { Button } from "../button";
import { ColourInput } from "../fields/colour-input";
import { DateTimeInput } from "../fields/date-time-input";
import { Field } from "../fields/field";
import { NumberInput } from "../fields/number-input";
import { SearchSelect } from "../fields/search-select";
import { Select } from "../fields/select";
import { TextArea } from "../fields/text-area";
import { TextInput } from "../fields/text-input";
import { Specimen } from "./specimen";
import styles from "./showcase-page.module.css";

/**
 * Covers an option with a hint and one that is disabled, next to a plain one.
 */
const plans = [
  { value: "hour", label: "Every hour", icon: "i-hugeicons:clock-01" },
  { value: "day", label: "Every day", icon: "i-hugeicons:calendar-03", hint: "At the time of the first run" },
  { value: "never", label: "Never", icon: "i-hugeicons:cancel-01", disabled: true },
];
/**
 * Every time zone that the browser knows, read once when the module loads. This gives the
 * searchable list a realistic length.
 */
const zones = Intl.supportedValuesOf("timeZone").map((zone) => ({ value: zone, label: zone }));

/** The controls, without and with an entry. */
const rows: readonly { readonly label: string; readonly control: (isFilled: boolean) => ReactNode }[] = [
  {
    label: "Name",
    // `defaultValue` counts only when an input mounts. The key changes with `isFilled`, so an
    // input that went from empty to filled would be mounted anew and take the new default.
    control: (isFilled) => (
      <TextInput key={`${isFilled}`} placeholder="My flow" defaultValue={isFilled ? "Weather" : ""} />
    ),
  },
  {
    label: "Description",
    // Keyed for the same reason as the name above.
    control: (isFilled) => (
      <TextArea
        key={`${isFilled}`}
        placeholder="What it does"
        defaultValue={isFilled ? "Tells the weather" : ""}
      />
    ),
  },
  {
    label: "Attempts",
    // `NumberInput` gets its value from outside, so `Kept` holds it. While that is undefined, the
    // field is empty and there is room for the placeholder.
    control: (isFilled) => (
      <Kept first={isFilled ? 1500 : undefined}>
        {(value, onChange) => <NumberInput value={value} min={0} placeholder="3" onChange={onChange} />}
      </Kept>
    ),
  },
  {
    label: "Runs",
    // The entry is the `value` of an option, not its label: "day" stands for "Every day".
    control: (isFilled) => (
      <Kept first={isFilled ? "day" : undefined}>
        {(value, onChange) => (
          <Select value={value} options={plans} placeholder="How often" onChange={onChange} />
        )}
      </Kept>
    ),
  },
  {
    label: "Time zone",
    // The value must be one of the names in `zones`, which serve as value and label alike.
    control: (isFilled) => (
      <Kept first={isFilled ? "Asia/Shanghai" : undefined}>
        {(value, onChange) => (
          <SearchSelect value={value} options={zones} placeholder="Where you are" onChange={onChange} />
        )}
      </Kept>
    ),
  },
  {
    label: "First run",
    // Months count from 0 in `Date`, so this is 1 May 2027, in local time. Clearing sets the entry
    // back to undefined, the same as in the empty field.
    control: (isFilled) => (
      <Kept first={isFilled ? new Date(2027, 4, 1) : undefined}>
        {(value, onChange) => (
          <DateTimeInput
            showDate
            showTime={false}
            value={value}
            onChange={onChange}
            onClear={() => onChange(undefined)}
          />
        )}
      </Kept>
    ),
  },
  {
    label: "Every day at",
    // Five past eight in the morning. The day is needed to make a `Date`, but the control is told
    // not to show it.
    control: (isFilled) => (
      <Kept first={isFilled ? new Date(2027, 4, 1, 8, 5) : undefined}>
        {(value, onChange) => <DateTimeInput showDate={false} showTime value={value} onChange={onChange} />}
      </Kept>
    ),
  },
  {
    label: "Colour",
    // The last two of the eight digits are the opacity: hexadecimal 80 is 128 of 255, about half.
    // That gives `alpha` something to show.
    control: (isFilled) => (
      <Kept first={isFilled ? "#7D7FE980" : undefined}>
        {(value, onChange) => <ColourInput alpha value={value} onChange={onChange} />}
      </Kept>
    ),
  },
];

/**
 * The child is a function, which gets the current value and the setter for it.
 */
interface KeptProps<Value> {
  readonly first: Value | undefined;
  readonly children: (value: Value | undefined, onChange: (value: Value | undefined) => void) => ReactNode;
}

/**
 * Holds the state for a control that has none of its own, so that the entries of `rows` can stay
 * plain functions without hooks. `first` is read on mount only; a later change of it has no
 * effect. It mustn't be a function, since `useState` would call that to get the value.
 */
function Kept<Value>({ first, children }: KeptProps<Value>) {
  const [value, setValue] = useState(first);
  return children(value, setValue);
}

/**
 * Every call of `control` makes a new element with a state of its own, so typing in one field
 * leaves the other five in the row alone. The labels serve as keys and have to differ. The hover
 * and focus looks hang on the same `data-look` marks that `Looks` sets. In the dense place the
 * plan stays at "hour", as its handler does nothing.
 */
export function Fields() {
  return (
    <>
      <Specimen title="Fields: empty, filled, pointed at, focused, wrong, disabled">
        {rows.map(({ label, control }) => (
          <div key={label} className={styles.fields}>
            <Field label={label} required hint="What it is for">
              {control(false)}
            </Field>
            <Field label={label}>{control(true)}</Field>
            <div data-look="hover">
              <Field label={label}>{control(true)}</Field>
            </div>
            <div data-look="focus">
              <Field label={label}>{control(true)}</Field>
            </div>
            <Field label={label} error="This doesn't fit">
              {control(true)}
            </Field>
            <Field label={label} disabled>
              {control(true)}
            </Field>
          </div>
        ))}
      </Specimen>
      <Specimen title="A dense place">
        <div className={styles.dense}>
          <TextInput aria-label="Key" placeholder="KEY" />
          <Select aria-label="Plan" value="hour" options={plans} onChange={() => {}} />
          <Button>Add</Button>
        </div>
      </Specimen>
    </>
  );
}
