/*
 * Chooses the control that asks for an input's value by the kind of its schema, and adapts the
 * controls of the kit to the props that all entries share. `inputEntryOf` looks the kind up in one
 * table and falls back to JSON. The adapters below turn a value of an unfitting type into
 * something their control can show, and pass edits on through `onChange`; the value they draw next
 * is the one that comes back in the props.
 */
import type { ComponentType } from "react";
import { textOf } from "#/base/read-fields";
import type { VaultReferenceKind } from "#/pages/client/vault-reference";
import { editDateValue } from "#/pages/flow/model/date-value";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { ColourInput } from "#/pages/kit/fields/colour-input";
import { DateTimeInput } from "#/pages/kit/fields/date-time-input";
import { NumberInput } from "#/pages/kit/fields/number-input";
import { Switch } from "#/pages/kit/fields/switch";
import { useHasLines } from "#/pages/kit/use-has-lines";
import { useTranslate } from "#/pages/kit/use-translate";
import { LongTextArea, LongTextInput } from "#/pages/preview/code/long-text-area";
import { VaultPicker } from "#/pages/vault/picker/vault-picker";
import type { InputEntryProps } from "./input-entry";
import { type InputFieldKind, inputFieldKindOf } from "./input-field-kind";
import { JsonEntry } from "./json-entry";
import { LLMModelInput } from "./llm-model-input";
import { FileListEntry } from "./paths/file-list-entry";
import { PathEntry } from "./paths/path-entry";
import { SavePathEntry } from "./paths/save-path-entry";
import { MultiSelectEntry, SelectEntry } from "./select-entries";

interface EntryOfKind {
  readonly Entry: ComponentType<InputEntryProps>;
  /** It has a button beside it that takes the value away. */
  readonly canClear?: true;
}

/** What asks for a value of each kind. All others are written as JSON. */
const entries: Partial<Record<InputFieldKind, EntryOfKind>> = {
  string: { Entry: StringEntry, canClear: true },
  text: { Entry: TextEntry, canClear: true },
  number: { Entry: NumberEntry, canClear: true },
  integer: { Entry: NumberEntry, canClear: true },
  boolean: { Entry: BooleanEntry },
  date: { Entry: DateEntry },
  color: { Entry: ColorEntry, canClear: true },
  select: { Entry: SelectEntry, canClear: true },
  multiSelect: { Entry: MultiSelectEntry },
  secret: { Entry: VaultEntry },
  credential: { Entry: VaultEntry },
  file: { Entry: PathEntry },
  dir: { Entry: PathEntry },
  save: { Entry: SavePathEntry, canClear: true },
  files: { Entry: FileListEntry },
  languageModel: { Entry: LLMModelInput },
};

/**
 * The components come from a table made once, so `Entry` stays the same type between renders as
 * long as the kind does. One created here on each call would be mounted anew every time and lose
 * its state, such as the typed text in `JsonEntry`. A kind without a row, such as `null`, gets the
 * JSON editor.
 */
export function inputEntryOf(schema: JsonSchema): EntryOfKind {
  return entries[inputFieldKindOf(schema)] ?? { Entry: JsonEntry, canClear: true };
}

/**
 * A one-line input can't hold line breaks, so a text that has some moves to an area, which starts
 * with one row.
 */
function StringEntry({ value, onChange }: InputEntryProps) {
  const text = textOf(value) ?? "";
  return useHasLines(text) ? (
    <LongTextArea rows={1} value={text} onChange={onChange} />
  ) : (
    <LongTextInput value={text} onChange={onChange} />
  );
}

function TextEntry({ value, onChange }: InputEntryProps) {
  const t = useTranslate();
  return (
    <LongTextArea
      rows={4}
      placeholder={t("applets.runtimeInputs.enterText")}
      value={textOf(value) ?? ""}
      onChange={onChange}
    />
  );
}

/**
 * Shows only real numbers: the text "5" leaves the field empty, but remains the value until
 * somebody edits it.
 */
function NumberEntry({ value, schema, onChange }: InputEntryProps) {
  // Serves both number kinds. For an integer 2.7 is passed on as 2 and -2.7 as -3. An emptied
  // field gives undefined, which must skip the rounding, or it would become NaN.
  const isWhole = inputFieldKindOf(schema) === "integer";
  return (
    <NumberInput
      value={typeof value === "number" ? value : undefined}
      onChange={(next) => onChange(isWhole && next !== undefined ? Math.floor(next) : next)}
    />
  );
}

/**
 * Only `true` itself turns the switch on. The text "true", 1 or a missing value shows it off, and
 * stays as it is until somebody flips the switch.
 */
function BooleanEntry({ value, onChange }: InputEntryProps) {
  return <Switch checked={value === true} onCheckedChange={(isOn) => onChange(isOn)} />;
}

/**
 * An empty value shows an empty field, whatever `editDateValue` makes of it. Clearing takes the
 * value away only from a nullable input; a required one calls `onNow` instead, so it isn't left
 * with undefined.
 */
function DateEntry({ value, schema, nullable, onChange }: InputEntryProps) {
  const editing = editDateValue(value, schema, onChange);
  return (
    <DateTimeInput
      {...editing}
      value={value ? editing.value : undefined}
      onClear={() => (nullable ? onChange(undefined) : editing.onNow())}
    />
  );
}

function ColorEntry({ value, onChange }: InputEntryProps) {
  return <ColourInput value={textOf(value)} onChange={onChange} />;
}

function VaultEntry({ value, schema, disabled, onChange }: InputEntryProps) {
  // The cast holds because only the `secret` and `credential` rows of the table lead here. A row
  // for another kind would break it without a type error.
  const kind = inputFieldKindOf(schema) as VaultReferenceKind;
  return <VaultPicker kind={kind} value={textOf(value) ?? ""} disabled={disabled} onChange={onChange} />;
}
