/*
 * Lets the user fill one input in three ways and draws the entry for the current mode. A file is
 * held as one address; a folder is a list of addresses when it is uploaded or picked from the
 * cloud, and a single path when it is typed. The mode isn't part of the value: modeOf guesses it
 * from the value's shape at mount, and after that the user's choice counts.
 */
import { useState } from "react";
import { textOf } from "#/base/read-fields";
import { isCloudFilePath } from "#/pages/client/workspace-paths";
import { Choice } from "#/pages/kit/fields/choice";
import { ControlGroup } from "#/pages/kit/fields/control-group";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { LongTextInput } from "#/pages/preview/code/long-text-area";
import type { InputEntryProps } from "../input-entry";
import { inputFieldKindOf } from "../input-field-kind";
import { CloudFileEntry } from "./cloud-file-entry";
import { addressesOf, withAddresses, withoutAddress } from "./file-addresses";
import { FileUploads } from "./file-uploads";
import { TypedPath } from "./typed-path";
import styles from "./path-entry.module.css";

/**
 * The order of the options. Each also spells the key of its label, as cloud does in
 * applets.runtimeInputs.cloudMode.
 */
const modes = ["upload", "cloud", "url"] as const;
type Mode = (typeof modes)[number];

/** A file or the files of a folder, from this machine, from the user's cloud files, or by address. */
export function PathEntry(props: InputEntryProps) {
  const { value, schema, nullable, disabled, onChange, onEdit, onWait } = props;
  const queue = props.uploads();
  const t = useTranslate();
  const isFolder = inputFieldKindOf(schema) === "dir";
  // Worked out once, at mount, so that later changes of the value don't switch the entry under the
  // user's hands. A queue that isn't empty comes first: FileUploads takes over what arrives, and
  // it is drawn in upload mode alone.
  const [mode, setMode] = useState(() =>
    queue.uploads.size > 0 ? "upload" : modeOf(value, isFolder, nullable),
  );
  // For a folder in url mode this holds the typed path, so the reset button shows then too.
  const files = addressesOf(value);

  // A single file's address outlives the change: one that was uploaded appears as text under url.
  // The queue is cleared in either case.
  function change(next: Mode): void {
    setMode(next);
    queue.clear();
    // A folder's path is no list of files, nor the reverse.
    if (isFolder && (next === "url" || mode === "url")) onChange(undefined);
  }

  return (
    <ControlGroup className={styles.path}>
      <div className={styles.modes}>
        <Choice
          aria-label={t("applets.runtimeInputs.selectFile")}
          value={mode}
          options={modes.map((each) => ({ value: each, label: t(`applets.runtimeInputs.${each}Mode`) }))}
          disabled={disabled || (isFolder && mode !== "url" && files.length > 0)}
          onChange={change}
        />
        {files.length > 0 && (
          <IconButton
            icon="i-hugeicons:refresh"
            label={t("applets.runtimeInputs.resetUpload")}
            disabled={disabled}
            onClick={() => onChange(undefined)}
          />
        )}
      </div>
      {mode === "upload" && (
        <FileUploads
          queue={queue}
          files={files}
          isSingle={!isFolder}
          hint={t(isFolder ? "applets.runtimeInputs.uploadHint" : "fileUpload.uploadFilesHint")}
          disabled={disabled}
          onAdd={(address) => onEdit((current) => (isFolder ? withAddresses(current, [address]) : address))}
          onRemove={(address) => onEdit((current) => withoutAddress(current, address))}
          onWait={onWait}
        />
      )}
      {mode === "cloud" && <CloudFileEntry {...props} isFolder={isFolder} />}
      {mode === "url" &&
        (isFolder ? (
          <TypedPath
            aria-label={t("applets.runtimeInputs.inputDirPath")}
            placeholder={t("applets.runtimeInputs.placeholders.dirPath")}
            value={value}
            disabled={disabled}
            onChange={onChange}
          />
        ) : (
          <LongTextInput
            aria-label={t("applets.runtimeInputs.urlMode")}
            placeholder={t("applets.runtimeInputs.placeholders.url")}
            value={textOf(value) ?? ""}
            disabled={disabled}
            onChange={onChange}
          />
        ))}
    </ControlGroup>
  );
}

/** The way in which a value seems to have been chosen. */
function modeOf(value: unknown, isFolder: boolean, nullable: boolean): Mode {
  // Undefined for an empty or absent value. In a list the first entry speaks for the rest.
  const [first] = addressesOf(value);
  // The shape has to fit as well: a list for a folder, one text for a file.
  if (isCloudFilePath(first) && Array.isArray(value) === isFolder) return "cloud";
  // A web address for a file starts in upload, since uploaded files are held as addresses too.
  if (!isFolder || Array.isArray(value)) return "upload";
  // What is left is a folder with one text or with nothing. The text
  // "/zavik-driver/cloud-storage/out" gives url; nothing gives url if the input is nullable, else
  // upload.
  return first || nullable ? "url" : "upload";
}
