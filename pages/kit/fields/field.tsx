import { type ReactNode, useId, useMemo } from "react";
import { FieldContext } from "./use-field";
import styles from "./field.module.css";

interface FieldProps {
  readonly label: string;
  /** Cuts a label that is too long, and shows all of it when it is pointed at. */
  readonly isOneLine?: boolean;
  readonly hint?: ReactNode;
  /** What is wrong with the entry. It takes the hint's place. */
  readonly error?: string | undefined;
  readonly required?: boolean;
  readonly disabled?: boolean;
  /** One control of this folder. */
  readonly children: ReactNode;
}

/** One question of a form: its words, its control and what there is to say about the entry. */
export function Field({
  label,
  isOneLine = false,
  hint,
  error,
  required = false,
  disabled = false,
  children,
}: FieldProps) {
  const id = useId();
  const note = error ?? hint;
  const hasNote = Boolean(note);
  const isWrong = Boolean(error);
  const state = useMemo(
    () => ({
      label,
      controlId: `${id}control`,
      labelId: `${id}label`,
      noteId: hasNote ? `${id}note` : undefined,
      isRequired: required,
      isWrong,
      isDisabled: disabled,
    }),
    [id, label, hasNote, isWrong, required, disabled],
  );
  return (
    <div className={styles.field}>
      <label
        id={state.labelId}
        htmlFor={state.controlId}
        className={styles.label}
        data-one-line={isOneLine || undefined}
        title={isOneLine ? label : undefined}
      >
        {label}
        {required && (
          <span className={styles.required} aria-hidden>
            *
          </span>
        )}
      </label>
      <FieldContext value={state}>{children}</FieldContext>
      {hasNote && (
        <div
          id={state.noteId}
          role={isWrong ? "alert" : undefined}
          className={styles.note}
          data-wrong={isWrong}
        >
          {note}
        </div>
      )}
    </div>
  );
}
