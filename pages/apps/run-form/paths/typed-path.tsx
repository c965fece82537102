import { useState } from "react";
import { CLOUD_STORAGE_PATH } from "#/pages/client/workspace-paths";
import { LongTextInput } from "#/pages/preview/code/long-text-area";
import { storedPathOf, typedPathOf } from "./save-path";
import styles from "./path-entry.module.css";

interface TypedPathProps {
  readonly "aria-label"?: string;
  readonly placeholder: string;
  readonly value: unknown;
  readonly disabled: boolean;
  readonly onChange: (path: string) => void;
}

/** A place among the files of the run, written by hand. */
export function TypedPath({ value, onChange, ...input }: TypedPathProps) {
  const [typed, setTyped] = useState("");
  // What is stored lacks the first slash, without which nobody could write where else a file lies.
  const stored = typedPathOf(value);
  const shown = typedPathOf(storedPathOf(typed)) === stored ? typed : stored;

  function write(text: string): void {
    setTyped(text);
    onChange(storedPathOf(text));
  }
  return (
    <div className={styles.typed}>
      <span title={CLOUD_STORAGE_PATH}>@</span>
      <LongTextInput value={shown} onChange={write} {...input} />
    </div>
  );
}
