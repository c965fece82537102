/*
 * Draws one setting of a schema as a row and writes each edit straight into the cell behind it.
 * SettingRow gets that cell from schemaSetting, labels the row and hands both to SettingEntry.
 * SettingEntry reads the cell and picks a control by `field.entry`: a list of options, a switch, a
 * text input, or a number field for the rest. A setting that is not set is `undefined` in the
 * cell, so clearing a text or choosing the empty option stores `undefined` rather than an empty
 * string.
 */
import { type ComponentProps, useMemo } from "react";
import type { Writable } from "#/base/cell";
import { BooleanEntry } from "#/pages/designer/handles/values/boolean-entry";
import { NumberField } from "#/pages/designer/handles/values/number-field";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { readCount, readNumber } from "#/pages/flow/handles/number-input";
import { isOptionSetting, schemaSetting } from "#/pages/flow/handles/schema-settings";
import { useValue } from "#/pages/kit/use-value";
import type { SettingField } from "./setting-fields";
import type { SettingsProps } from "./settings-props";

type SettingRowProps = Pick<SettingsProps, "widget" | "disabled"> &
  Pick<ComponentProps<typeof HandleRow>, "level" | "isLast" | "actions"> & {
    readonly field: SettingField;
  };

/** One key of a schema, as people understand it. */
export function SettingRow({ field, widget, disabled, ...row }: SettingRowProps) {
  const words = useDesignerTexts();
  // The memo keeps one cell while `widget` and `field` stay the same objects, so SettingEntry
  // doesn't read from a new cell after each render. A new `field` object asks for the cell again,
  // even if its name is the same.
  const setting$ = useMemo(() => schemaSetting(widget.schema$, field.name), [widget, field]);
  const label = words(`inputHandleEditor.widget.${field.label}`);
  const keyword = isOptionSetting(field.name) ? `'ui:options'.${field.name}` : field.name;
  return (
    <HandleRow
      {...row}
      name={
        <DesignerLabel title={keyword} help={field.help && words(`inputHandleEditor.widget.${field.help}`)}>
          {label}
        </DesignerLabel>
      }
      value={
        <SettingEntry
          field={field}
          label={label}
          setting$={setting$ as Writable<unknown>}
          disabled={disabled}
        />
      }
    />
  );
}

interface SettingEntryProps {
  readonly field: SettingField;
  readonly label: string;
  readonly setting$: Writable<unknown>;
  readonly disabled: boolean;
}

function SettingEntry({ field, label, setting$, disabled }: SettingEntryProps) {
  const { entry, startsOn = false } = field;
  const words = useDesignerTexts();
  const value = useValue(setting$);
  const unset = words("inputHandleEditor.unset");
  // An option with an empty value is the way back to unset: it is shown with the unset text, and
  // choosing it stores `undefined`.
  if (typeof entry === "object") {
    return (
      <DesignerSelect
        aria-label={label}
        options={entry.map((option) => (option.value ? option : { ...option, label: unset }))}
        value={value as string | undefined}
        placeholder={unset}
        disabled={disabled}
        onChange={(next) => setting$.set(next || undefined)}
      />
    );
  }
  // With `startsOn` true, an unset cell shows as on; switching off stores `false`, and switching
  // on again stores `undefined`, not `true`. With `startsOn` false, both positions are stored as
  // they are.
  if (entry === "switch") {
    return (
      <BooleanEntry
        value={value ?? startsOn}
        disabled={disabled}
        onChange={(isOn) => setting$.set(isOn && startsOn ? undefined : isOn)}
      />
    );
  }
  const input = { "aria-label": label, placeholder: unset, disabled };
  if (entry === "text") {
    return (
      <DesignerInput
        monospace
        {...input}
        value={value as string | undefined}
        onChange={(text) => setting$.set(text || undefined)}
      />
    );
  }
  // Counts are read when the text is committed and can't be stepped below 0. Other numbers are
  // read as they are typed and have no lower bound here.
  const isCount = entry === "count";
  return (
    <NumberField
      {...input}
      type={isCount ? "integer" : "number"}
      value={value as number | undefined}
      {...(isCount
        ? { onCommit: (text) => setting$.set(readCount(text)) }
        : { onType: (text) => setting$.set(readNumber(text)) })}
      steps={{ ...(isCount && { min: 0 }), step: 1, onStep: (next) => setting$.set(next) }}
    />
  );
}
