/*
 * Takes a list of files for one input and keeps their addresses in its value. FileUploads hands
 * the files that refuse lets through to the queue from uploads(), and reports an address once its
 * file has arrived; onEdit then adds it to the value as it stands at that moment, so arrivals
 * close together don't overwrite one another. A list of two or more files can be folded while no
 * upload is on its way.
 */
import { type MouseEvent, useState } from "react";
import { fieldsOf } from "#/base/read-fields";
import { splitFileName } from "#/pages/client/uploads/split-file-name";
import { Button } from "#/pages/kit/button";
import { ControlGroup } from "#/pages/kit/fields/control-group";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { InputEntryProps } from "../input-entry";
import { addressesOf, withAddresses, withoutAddress } from "./file-addresses";
import { FileUploads } from "./file-uploads";
import { extensionsOf } from "./save-path";
import styles from "./path-entry.module.css";

/**
 * In units of 2 ** 20 bytes. A file has to stay below it: one of 10485760 bytes is refused, one of
 * 10485759 isn't.
 */
const mostMB = 10;

/** Any number of files that aren't large. Once they are there, they needn't take up the form. */
export function FileListEntry(props: InputEntryProps) {
  const { value, schema, disabled, uploads, onChange, onEdit, onWait } = props;
  const t = useTranslate();
  const [isOpen, setOpen] = useState(false);
  const queue = uploads();
  // An upload that is done still counts until its address has been taken over. A failed one
  // doesn't, so it can't keep the list from folding.
  const isWaiting = [...useValue(queue.uploads.$).values()].some(({ state }) => state.kind !== "failed");
  const files = addressesOf(value);
  const canFold = files.length > 1 && !isWaiting;
  // The value is a list, so the allowed kinds stand in the schema of its items.
  const extensions = extensionsOf(fieldsOf(schema["items"]));

  function refuse({ name, size }: File): string | undefined {
    if (size >= mostMB * 2 ** 20) return t("fileUpload.fileTooLarge", { maxSize: mostMB });
    // Case doesn't matter: tea.PNG passes where png is allowed.
    const isAllowed = extensions.some(
      (extension) => extension.toLowerCase() === splitFileName(name)[1].toLowerCase(),
    );
    // A schema that names no extensions refuses no kind.
    if (extensions.length === 0 || isAllowed) return undefined;
    return t("fileUpload.invalidFileType", { types: extensions.join(", ") });
  }

  function startAnew({ currentTarget }: MouseEvent): void {
    // The button goes with the files, and others can be chosen in the area above it.
    currentTarget.closest("[role=group]")!.querySelector("button")!.focus();
    // Otherwise the next list that can fold would begin open.
    setOpen(false);
    queue.clear();
    onChange(undefined);
  }

  return (
    <ControlGroup className={styles.path}>
      <FileUploads
        queue={queue}
        files={isOpen || !canFold ? files : []}
        hint={
          <>
            {t("fileUpload.uploadFilesHint")}
            <small>{t("fileUpload.uploadMultipleDescription")}</small>
          </>
        }
        accept={extensions.map((extension) => `.${extension}`).join(",") || undefined}
        disabled={disabled}
        refuse={refuse}
        onAdd={(address) => onEdit((current) => withAddresses(current, [address]))}
        onRemove={(address) => onEdit((current) => withoutAddress(current, address))}
        onWait={onWait}
      >
        {canFold && (
          <div className={styles.summary}>
            <Button small variant="quiet" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
              {isOpen
                ? t("fileUpload.hideUploadedFiles")
                : t("fileUpload.showUploadedFiles", { count: files.length })}
            </Button>
            <Button small variant="quiet" disabled={disabled} onClick={startAnew}>
              {t("fileUpload.reUpload")}
            </Button>
          </div>
        )}
      </FileUploads>
    </ControlGroup>
  );
}
