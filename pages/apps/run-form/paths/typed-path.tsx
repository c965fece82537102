import { TextInput } from "#/pages/kit/fields/text-input";
import { CLOUD_STORAGE_PATH, storedPathOf, typedPathOf } from "./save-path";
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
  return (
    <div className={styles.typed}>
      <span title={CLOUD_STORAGE_PATH}>@</span>
      <TextInput value={typedPathOf(value)} onChange={(typed) => onChange(storedPathOf(typed))} {...input} />
    </div>
  );
}
