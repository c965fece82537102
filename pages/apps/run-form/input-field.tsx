/*
 * Draws one input of a run form: label, requirement badge and fault around the entry that fits its
 * schema, and a button to clear it for the kinds that allow this. `inputEntryOf` gives both the
 * entry and that permission. An edit goes up as a function of the current value, together with the
 * definition it belongs to, and its result comes back through `value`. `Requirement` judges the
 * same value for the badge.
 */
import { memo, useCallback } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { UploadQueue } from "#/pages/client/uploads/upload-queue";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import { Badge } from "#/pages/kit/badge";
import { FaultBoundary } from "#/pages/kit/fault-boundary";
import { Field } from "#/pages/kit/fields/field";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { inputEntryOf } from "./input-entries";
import { isFilled, isOffered } from "./input-values";
import type { EditInput } from "./use-run-form";
import styles from "./input-field.module.css";

interface InputFieldProps {
  readonly def: InputHandleDef;
  readonly value: unknown;
  readonly fault: string | undefined;
  readonly disabled: boolean;
  readonly uploadsOf: (handle: string) => UploadQueue;
  readonly onEdit: EditInput;
  /** Something that belongs to the value is still on its way. */
  readonly onWait: (handle: string, isWaiting: boolean) => void;
}

/** One input of a block. Typing in another one doesn't draw it again. */
export const InputField = memo(function InputField(props: InputFieldProps) {
  // `memo` compares each prop by identity, so the form has to pass the same `def` and the same
  // callbacks from render to render. A function made inline there would draw every field again on
  // each keystroke.
  const { def, value, fault, disabled, uploadsOf, onEdit, onWait } = props;
  const { handle, description, json_schema: schema = {} } = def;
  const t = useTranslate();
  // Ties the edit to this definition, so an entry needn't know which input it serves. A finished
  // value is wrapped as `() => next`, which ignores the current one, and clearing is the change to
  // undefined.
  const edit = useCallback((change: (current: unknown) => unknown) => onEdit(def, change), [onEdit, def]);
  // Keeps its identity while `onWait` and `handle` do, so an effect in an entry can depend on it
  // without running on each render.
  const wait = useCallback((isWaiting: boolean) => onWait(handle, isWaiting), [onWait, handle]);
  const { Entry, canClear } = inputEntryOf(schema);
  return (
    <>
      <Field
        isOneLine
        label={shownLine(description || handle)}
        hint={<Requirement def={def} value={value} />}
        error={fault}
        disabled={disabled}
      >
        <FaultBoundary>
          <Entry
            schema={schema}
            nullable={def.nullable ?? false}
            value={value}
            disabled={disabled}
            uploads={() => uploadsOf(handle)}
            onChange={(next) => edit(() => next)}
            onEdit={edit}
            onWait={wait}
          />
        </FaultBoundary>
      </Field>
      {canClear && isFilled(value) && !disabled && (
        <IconButton
          className={styles.clear}
          icon="i-hugeicons:cancel-01"
          label={t("applets.clear")}
          onClick={() => edit(() => undefined)}
        />
      )}
    </>
  );
});

function Requirement({ def, value }: { readonly def: InputHandleDef; readonly value: unknown }) {
  const t = useTranslate();
  // A select may offer "" or null as a choice, so such a value counts as given although `isFilled`
  // says no. Zero and false are filled; an empty list isn't.
  const isGiven = isFilled(value) || isOffered(def.json_schema, value);
  // Nullable comes first: an optional input stays "optional" even with a value in it.
  const state = def.nullable ? "optional" : isGiven ? "filled" : "required";
  const variant = { optional: "secondary", filled: "success", required: "warning" } as const;
  return (
    <span className={styles.requirement}>
      <code>{shownLine(def.handle)}</code>
      <Badge variant={variant[state]}>{t(`applets.runtimeInputs.${state}`)}</Badge>
    </span>
  );
}
