import { equalData } from "#/base/equality";
import { listOf } from "#/base/read-fields";
import { schemaOptionsOf } from "#/pages/flow/model/schema-options";
import { Checkbox } from "#/pages/kit/fields/checkbox";
import { ControlGroup } from "#/pages/kit/fields/control-group";
import { SearchSelect } from "#/pages/kit/fields/search-select";
import { Select } from "#/pages/kit/fields/select";
import type { InputEntryProps } from "./input-entry";
import styles from "./input-field.module.css";

/** What fits into a menu without searching. */
const fewOptions = 12;

const labelOf = (value: unknown): string => (typeof value === "string" ? value : JSON.stringify(value));

export function SelectEntry({ value, schema, onChange }: InputEntryProps) {
  const options = schemaOptionsOf(schema);
  const chosen = options.findIndex((option) => equalData(option.value, value));
  const Control = options.length > fewOptions ? SearchSelect : Select;
  return (
    <Control
      value={chosen < 0 ? undefined : `${chosen}`}
      options={options.map((option, index) => ({
        value: `${index}`,
        label: option.label || labelOf(option.value),
      }))}
      onChange={(index) => onChange(options[Number(index)]!.value)}
    />
  );
}

export function MultiSelectEntry({ value, schema, disabled, onChange }: InputEntryProps) {
  const options = schemaOptionsOf(schema);
  // What isn't offered any more has no box to take it away with.
  const chosen = listOf(value).filter((entry) => options.some((option) => equalData(option.value, entry)));
  return (
    <ControlGroup className={styles.options}>
      {options.map((option, index) => {
        const others = chosen.filter((entry) => !equalData(entry, option.value));
        return (
          <Checkbox
            key={index}
            label={option.label || labelOf(option.value)}
            checked={others.length < chosen.length}
            disabled={disabled}
            onChange={(isChecked) => onChange(isChecked ? [...others, option.value] : others)}
          />
        );
      })}
    </ControlGroup>
  );
}
