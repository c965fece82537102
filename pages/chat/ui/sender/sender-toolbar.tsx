import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./sender-toolbar.module.css";

interface SenderToolbarProps {
  readonly isPanelOpen: boolean;
  /** How many files go with the message. */
  readonly attachedCount: number;
  readonly onToggleAttachments: () => void;
  /** Nothing can be attached yet. */
  readonly disabled: boolean;
  readonly canSend: boolean;
  readonly onSend: () => void;
  readonly isAnswering: boolean;
  readonly onStop: () => void;
}

export function SenderToolbar(props: SenderToolbarProps) {
  const { isPanelOpen, attachedCount } = props;
  const t = useTranslate();
  return (
    // A click leaves the focus where one writes.
    <div className={styles.toolbar} onMouseDown={(event) => event.preventDefault()}>
      <IconButton
        label={t("chat.sender.attach-file")}
        icon="i-hugeicons:attachment-01"
        tooltipSide="top"
        aria-expanded={isPanelOpen}
        disabled={props.disabled}
        onClick={props.onToggleAttachments}
      />
      {!isPanelOpen && attachedCount > 0 && <span className={styles.count}>{attachedCount}</span>}
      <span className={styles.space} />
      {props.isAnswering ? (
        <IconButton
          className={styles.main}
          label={t("chat.sender.stop")}
          icon="i-material-symbols:stop-rounded"
          tooltipSide="top"
          onClick={props.onStop}
        />
      ) : (
        <IconButton
          className={styles.main}
          label={t("chat.sender.send")}
          icon="i-hugeicons:arrow-up-02"
          tooltipSide="top"
          disabled={!props.canSend}
          onClick={props.onSend}
        />
      )}
    </div>
  );
}
