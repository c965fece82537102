/*
 * Shows the controls with which one picks something: checkboxes, switches, a choice of one, radio
 * buttons and tabs. `Ticks` and `RadioButtons` hold their own state, so each copy on the page
 * changes apart from the others, even the four that `Looks` draws from one element. Only the
 * chosen tab is kept by `Choices` itself.
 */
import { useState } from "react";
import { EmptyState } from "../empty-state";
import { Checkbox } from "../fields/checkbox";
import { Choice } from "../fields/choice";
import { Field } from "../fields/field";
import { RadioGroup } from "../fields/radio-group";
import { Switch } from "../fields/switch";
import { Tabs } from "../tabs";
import { Looks } from "./looks";
import { Specimen } from "./specimen";
import styles from "./showcase-page.module.css";

/**
 * One plain option, one with an icon and one that is disabled, so that a single control shows all
 * three.
 */
const sizes = [
  { value: "small", label: "Small" },
  { value: "large", label: "Large", icon: "i-hugeicons:sun-03" },
  { value: "huge", label: "Huge", disabled: true },
];
const parts = [
  { value: "runs", label: "Runs" },
  { value: "secrets", label: "Secrets" },
  { value: "members", label: "Members" },
];
/**
 * The same idea for radio buttons, with a hint in place of the icon.
 */
const plans = [
  { value: "hour", label: "Every hour" },
  { value: "day", label: "Every day", hint: "At the time of the first run" },
  { value: "never", label: "Never", disabled: true },
];

export function Choices() {
  // The value picks the tab and also fills the title below it: "secrets" gives "No secrets yet".
  // So the values in `parts` must read well as plain words in the middle of a sentence.
  const [part, setPart] = useState("runs");
  return (
    <>
      <Specimen title="Yes or no, and one of a few">
        <Looks>
          <Ticks />
        </Looks>
      </Specimen>
      <Specimen title="Disabled">
        <Ticks disabled />
      </Specimen>
      <Specimen title="Radio buttons">
        <div className={styles.fields}>
          <RadioButtons />
          <RadioButtons error="This doesn't fit" />
          <RadioButtons disabled />
        </div>
      </Specimen>
      <Specimen title="Tabs">
        <Tabs className={styles.list} label="Flow" value={part} tabs={parts} onChange={setPart}>
          <EmptyState title={`No ${part} yet`} />
        </Tabs>
      </Specimen>
    </>
  );
}

/**
 * The boxes "All" and "None" are controlled with a fixed value and a handler that does nothing, so
 * they stay as they are when clicked. The first box, the switches and the size can be changed.
 */
function Ticks({ disabled = false }) {
  // Starts in the third state, between checked and unchecked. The type is spelled out because the
  // first value alone would be inferred as a string.
  const [isChecked, setChecked] = useState<boolean | "some">("some");
  const [size, setSize] = useState("small");
  return (
    <>
      <Checkbox label="Some" checked={isChecked} disabled={disabled} onChange={setChecked} />
      <Checkbox label="All" checked disabled={disabled} onChange={() => {}} />
      <Checkbox label="None" checked={false} disabled={disabled} onChange={() => {}} />
      <Switch aria-label="On" defaultChecked disabled={disabled} />
      <Switch aria-label="Off" disabled={disabled} />
      <Choice aria-label="Size" value={size} options={sizes} disabled={disabled} onChange={setSize} />
    </>
  );
}

/**
 * Error and disabled state go to the `Field` around the group; the group itself is given neither
 * of them here.
 */
function RadioButtons(field: { readonly error?: string; readonly disabled?: boolean }) {
  // Undefined at first, so that the group starts with nothing chosen.
  const [plan, setPlan] = useState<string>();
  return (
    <Field label="Runs" {...field}>
      <RadioGroup value={plan} options={plans} onChange={setPlan} />
    </Field>
  );
}
