/*
 * Draws the fields of a run form whose schema lists what may be chosen: one value from a menu, or
 * several by checkboxes. Options are matched with the current value by content, since equal
 * objects need not be the same object. The controls work with positions or keys, and a fresh pick
 * goes to onChange as the option's own value.
 */
import { useMemo } from "react";
import { equalData } from "#/base/equality";
import { shownLine } from "#/base/foreign-text/shown-line";
import { isRecord } from "#/base/is-record";
import { listOf } from "#/base/read-fields";
import { schemaOptionsOf } from "#/pages/flow/model/schema-options";
import { Checkbox } from "#/pages/kit/fields/checkbox";
import { ControlGroup } from "#/pages/kit/fields/control-group";
import { SearchSelect } from "#/pages/kit/fields/search-select";
import { Select } from "#/pages/kit/fields/select";
import { InSteps } from "#/pages/kit/in-steps";
import type { InputEntryProps } from "./input-entry";
import styles from "./input-field.module.css";

/** What fits into a menu without searching. */
const fewOptions = 12;

const labelOf = (value: unknown): string => (typeof value === "string" ? value : JSON.stringify(value));

/** The same text for equal values. */
const keyOf = (value: unknown): string =>
  JSON.stringify(value, (_name, field: unknown) =>
    isRecord(field) ? Object.fromEntries(Object.entries(field).sort(([a], [b]) => (a < b ? -1 : 1))) : field,
  );

export function SelectEntry({ value, schema, onChange }: InputEntryProps) {
  const options = schemaOptionsOf(schema);
  // An option's value may be an object, so its position stands for it in the control: picking the
  // third gives "2", and options[2].value goes out. A value that matches no option gives -1, which
  // shows as nothing chosen.
  const chosen = options.findIndex((option) => equalData(option.value, value));
  const Control = options.length > fewOptions ? SearchSelect : Select;
  return (
    <Control
      value={chosen < 0 ? undefined : `${chosen}`}
      options={options.map((option, index) => ({
        value: `${index}`,
        label: shownLine(option.label || labelOf(option.value)),
      }))}
      onChange={(index) => onChange(options[Number(index)]!.value)}
    />
  );
}

export function MultiSelectEntry({ value, schema, disabled, onChange }: InputEntryProps) {
  // Options with equal values share a key, so their boxes are ticked and cleared together.
  const options = useMemo(
    () => schemaOptionsOf(schema).map((option) => ({ ...option, key: keyOf(option.value) })),
    [schema],
  );
  // Equal entries fall together here, and those no longer offered are gone from the list with the
  // next change.
  const chosen = useMemo(() => {
    const offered = new Set(options.map(({ key }) => key));
    const entries = listOf(value).map((entry) => [keyOf(entry), entry] as const);
    // What isn't offered any more has no box to take it away with.
    return new Map(entries.filter(([key]) => offered.has(key)));
  }, [options, value]);
  return (
    <ControlGroup className={styles.options}>
      <InSteps
        items={options}
        draw={(option, index) => (
          <Checkbox
            key={index}
            label={shownLine(option.label || labelOf(option.value))}
            checked={chosen.has(option.key)}
            disabled={disabled}
            onChange={(isChecked) => {
              // A copy, because the memoized map must stay as it was drawn. New picks go to the
              // end: with a and c ticked, ticking b gives a, c, b. Clearing the last box gives an
              // empty list, not undefined.
              const next = new Map(chosen);
              if (isChecked) next.set(option.key, option.value);
              else next.delete(option.key);
              onChange([...next.values()]);
            }}
          />
        )}
      />
    </ControlGroup>
  );
}
