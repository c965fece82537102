/*
 * Lets people choose from their cloud files with a button that opens a picker. `isFolder` decides
 * between the picker for a single path and the one for several files. A choice goes straight to
 * `onChange`, and the button takes its text from the value that comes back. A picker is mounted
 * only while it is open, so each opening starts a new one.
 */
import { useState } from "react";
import { shortFileName } from "#/base/short-file-name";
import { dialogFilters } from "#/pages/flow/handles/path-dialog";
import { Button } from "#/pages/kit/button";
import { lazyView } from "#/pages/kit/lazy-module";
import { useTranslate } from "#/pages/kit/use-translate";
import type { InputEntryProps } from "../input-entry";
import { addressesOf } from "./file-addresses";

/**
 * The import sits inside the loader, so the picker's module isn't needed to draw the button.
 */
const CloudPathPicker = lazyView(
  async () => (await import("#/pages/storage/cloud-path-picker")).CloudPathPicker,
);
const CloudFilePicker = lazyView(
  async () => (await import("#/pages/storage/cloud-file-picker")).CloudFilePicker,
);

interface CloudFileEntryProps extends InputEntryProps {
  /** Takes any number of files, which the run finds in one folder. */
  readonly isFolder: boolean;
}

/** Files that the user keeps in the cloud. The value names them for good, where a link would end after an hour. */
export function CloudFileEntry({ value, schema, isFolder, disabled, onChange }: CloudFileEntryProps) {
  const t = useTranslate();
  const [isOpen, setOpen] = useState(false);
  // One slash at the end is taken off first, so `photos/trips/` is named after `photos/trips`.
  // Without names the button invites to open the cloud, with one it shows that name, and with more
  // their count, while its title lists them all.
  const names = addressesOf(value).map((path) => shortFileName(path.replace(/\/$/, "")));
  // Choosing doesn't close anything here; the view goes when the picker calls `onClose`.
  const close = () => setOpen(false);
  return (
    <>
      <Button
        icon="i-hugeicons:cloud"
        title={names.join("\n") || undefined}
        disabled={disabled}
        onClick={() => setOpen(true)}
      >
        {names.length > 1
          ? t("applets.runtimeInputs.selectMultipleFiles", { count: names.length })
          : (names[0] ?? t("applets.runtimeInputs.openCloud"))}
      </Button>
      {isOpen && !isFolder && (
        <CloudPathPicker
          title={t("applets.runtimeInputs.selectCloudFile")}
          type="file"
          currentPath={addressesOf(value)[0]}
          filters={dialogFilters(schema)}
          onChoose={onChange}
          onClose={close}
        />
      )}
      {isOpen && isFolder && (
        <CloudFilePicker
          title={t("applets.runtimeInputs.selectCloudDir")}
          onChoose={onChange}
          onClose={close}
        />
      )}
    </>
  );
}
