/*
 * A button that saves the file at an address under the given name, shows itself busy meanwhile,
 * and reports either the place or a failure.
 */
import { saveToService } from "#/pages/client/save-to/page-save-to";
import { IconButton } from "#/pages/kit/icon-button";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { sayWhereSaved } from "./say-where-saved";

interface SaveFileButtonProps {
  readonly address: string;
  readonly name: string;
}

/** Saves a file from the web, and then says where. */
export function SaveFileButton({ address, name }: SaveFileButtonProps) {
  const t = useTranslate();
  const { isBusy, run } = useAction();
  // If saving throws, sayWhereSaved is skipped and the error reaches run, which is given the
  // message for failures.
  const save = async () => sayWhereSaved(await saveToService.save("media", address, name), "file", t);
  return (
    <IconButton
      label={t("chat.file-preview.download")}
      icon="i-hugeicons:download-04"
      busy={isBusy}
      onClick={() => void run(save, { failed: t("chat.file-preview.failed") })}
    />
  );
}
