/*
 * Shows a long text whole in a wide dialog, with its line breaks kept by the pre element.
 */
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { useTranslate } from "#/pages/kit/use-translate";
import { TextLines } from "#/pages/preview/plain-text";
import styles from "./full-text-dialog.module.css";

interface FullTextDialogProps {
  readonly text: string;
  readonly onClose: () => void;
}

/** All of a long text. */
export function FullTextDialog({ text, onClose }: FullTextDialogProps) {
  const t = useTranslate();
  // There is no open flag: the dialog is there as long as its parent renders it, so onClose has to
  // make the parent stop.
  return (
    <Dialog
      title={t("chat.message.fullInputTitle")}
      width={960}
      actions={
        <Button variant="primary" onClick={onClose}>
          {t("close")}
        </Button>
      }
      onClose={onClose}
    >
      <pre className={styles.text}>
        <TextLines text={text} />
      </pre>
    </Dialog>
  );
}
