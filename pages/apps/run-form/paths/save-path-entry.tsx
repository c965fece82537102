/*
 * Edits one save path in two parts, the path without its extension and the extension, and joins
 * them again on every change. The value is the source of both parts; local state is needed just
 * for an extension that the path can't hold yet.
 */
import { useState } from "react";
import { ControlGroup } from "#/pages/kit/fields/control-group";
import { Select } from "#/pages/kit/fields/select";
import { useTranslate } from "#/pages/kit/use-translate";
import type { InputEntryProps } from "../input-entry";
import { addExtension, extensionsOf, splitSavePath } from "./save-path";
import { TypedPath } from "./typed-path";
import styles from "./path-entry.module.css";

/** Where a run is to leave a file, and as what. */
export function SavePathEntry({ value, schema, disabled, onChange }: InputEntryProps) {
  const t = useTranslate();
  const extensions = extensionsOf(schema);
  const [base, current] = splitSavePath(typeof value === "string" ? value : "", extensions);
  // Counts while the path has no allowed extension, as when it is empty or ends in a slash.
  const [chosen, setChosen] = useState(extensions[0]);
  // With png and jpg allowed, "out/a.jpg" gives jpg whatever was chosen before.
  const extension = current ?? chosen;
  const write = (path: string, ending = extension) => onChange(addExtension(path, ending));
  return (
    <ControlGroup className={styles.save}>
      <TypedPath
        aria-label={t("applets.runtimeInputs.inputSavePath")}
        placeholder={t("applets.runtimeInputs.placeholders.savePath")}
        value={base}
        disabled={disabled}
        onChange={(path) => write(path)}
      />
      {extensions.length > 0 && (
        <Select
          className={styles.extension}
          aria-label={t("applets.runtimeInputs.settings")}
          value={extension}
          options={extensions.map((each) => ({ value: each, label: `.${each}` }))}
          disabled={disabled}
          onChange={(next) => {
            // Kept apart from the path, because addExtension adds nothing to an empty base and the
            // choice would be lost.
            setChosen(next);
            write(base, next);
          }}
        />
      )}
    </ControlGroup>
  );
}
