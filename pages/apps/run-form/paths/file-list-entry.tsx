import { fieldsOf } from "#/base/read-fields";
import { splitFileName } from "#/pages/client/uploads/split-file-name";
import { ControlGroup } from "#/pages/kit/fields/control-group";
import { useTranslate } from "#/pages/kit/use-translate";
import type { InputEntryProps } from "../input-entry";
import { addressesOf, withAddresses, withoutAddress } from "./file-addresses";
import { FileUploads } from "./file-uploads";
import { extensionsOf } from "./save-path";
import styles from "./path-entry.module.css";

const mostMB = 10;

/** Any number of files that aren't large. */
export function FileListEntry({ value, schema, disabled, uploads, onEdit, onWait }: InputEntryProps) {
  const t = useTranslate();
  const extensions = extensionsOf(fieldsOf(schema["items"]));

  function refuse({ name, size }: File): string | undefined {
    if (size >= mostMB * 2 ** 20) return t("fileUpload.fileTooLarge", { maxSize: mostMB });
    const isAllowed = extensions.some(
      (extension) => extension.toLowerCase() === splitFileName(name)[1].toLowerCase(),
    );
    if (extensions.length === 0 || isAllowed) return undefined;
    return t("fileUpload.invalidFileType", { types: extensions.join(", ") });
  }

  return (
    <ControlGroup className={styles.path}>
      <FileUploads
        queue={uploads()}
        files={addressesOf(value)}
        accept={extensions.map((extension) => `.${extension}`).join(",") || undefined}
        disabled={disabled}
        refuse={refuse}
        onAdd={(address) => onEdit((current) => withAddresses(current, [address]))}
        onRemove={(address) => onEdit((current) => withoutAddress(current, address))}
        onWait={onWait}
      />
    </ControlGroup>
  );
}
