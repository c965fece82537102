import { Button, Modal } from "antd";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./full-text-dialog.module.css";

interface FullTextDialogProps {
  readonly text: string;
  readonly onClose: () => void;
}

export default function FullTextDialog({ text, onClose }: FullTextDialogProps) {
  const t = useTranslate();
  return (
    <Modal
      open
      title={t("chat.message.fullInputTitle")}
      width="min(960px, calc(100vw - 48px))"
      footer={
        <Button type="primary" onClick={onClose}>
          {t("close")}
        </Button>
      }
      onCancel={onClose}
    >
      <pre className={styles.text}>{text}</pre>
    </Modal>
  );
}
