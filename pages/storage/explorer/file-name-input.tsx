/*
 * Edits a name in place and hands it to the store. Enter, the tick and leaving the editor all lead
 * to commit; Escape and the cross end the edit without it. The editor doesn't close itself: it
 * stands for as long as the store's editor mode names its entry.
 */
import { type FocusEvent, type KeyboardEvent, useEffect, useRef, useState } from "react";
import { TextInput } from "#/pages/kit/fields/text-input";
import { IconButton } from "#/pages/kit/icon-button";
import { isComposing } from "#/pages/kit/is-composing";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { type FileEntry, isFolder } from "../data/file-entry";
import type { ExplorerStore } from "./explorer-store";
import { refusalText } from "./refusal-text";
import styles from "./file-name-input.module.css";

interface FileNameInputProps {
  readonly store: ExplorerStore;
  readonly entry: FileEntry;
}

/** Writes a name in its row. A name that is refused stays there to be mended. */
export function FileNameInput({ store, entry }: FileNameInputProps) {
  const t = useTranslate();
  const [name, setName] = useState(entry.fileName);
  const [isBusy, setBusy] = useState(false);
  const field = useRef<HTMLInputElement>(null);

  // The ending of a file's name mostly stays.
  useEffect(() => {
    const input = field.current!;
    input.focus();
    // "report.txt" has its dot at 6, so "report" is selected. A name like ".env" has it at 0 and
    // is selected whole, as is a folder's name, dots or not.
    const dot = isFolder(entry) ? -1 : input.value.lastIndexOf(".");
    input.setSelectionRange(0, dot > 0 ? dot : input.value.length);
  }, [entry]);

  async function commit(): Promise<void> {
    // Leaving the field while a name is being saved would otherwise send it a second time.
    if (isBusy) return;
    // An empty name counts as giving up and never reaches the store.
    if (name === "") return store.stopEditing();
    setBusy(true);
    try {
      await (entry.isNewlyCreated ? store.createDirectory(name) : store.renameSelectedFile(name));
    } catch (error) {
      console.warn("[explorer] a name was refused", error);
      toast.error(refusalText(error, isFolder(entry), t), { key: "file-name" });
      field.current?.focus();
    }
    // Reached after a refusal too, since the catch doesn't throw again; otherwise the mended name
    // could not be sent.
    setBusy(false);
  }

  function obeyKey(event: KeyboardEvent): void {
    event.stopPropagation(); // what deletes a character deletes no file
    // During a composition Enter and Escape belong to the input method.
    if (isComposing(event)) return;
    if (event.key === "Enter") void commit();
    else if (event.key === "Escape") store.stopEditing();
  }

  function leave({ relatedTarget, currentTarget }: FocusEvent): void {
    // Focus that moves to the editor's own buttons isn't leaving, so the cross can cancel before
    // anything is saved. Nor is a switch to another window, when the document has no focus. A
    // click on something that takes no focus gives null, which no element contains, and so
    // commits.
    const isElsewhere = document.hasFocus() && !currentTarget.contains(relatedTarget);
    if (isElsewhere) void commit();
  }

  return (
    <span
      className={styles.editor}
      onKeyDown={obeyKey}
      onBlur={leave}
      onContextMenu={(event) => event.stopPropagation()}
    >
      <TextInput
        ref={field}
        value={name}
        aria-label={t("storage.file-name")}
        aria-busy={isBusy}
        spellCheck={false}
        onChange={setName}
      />
      <IconButton
        label={t("confirm")}
        icon="i-hugeicons:tick-02"
        busy={isBusy}
        onClick={() => void commit()}
      />
      <IconButton label={t("cancel")} icon="i-hugeicons:cancel-01" onClick={() => store.stopEditing()} />
    </span>
  );
}
