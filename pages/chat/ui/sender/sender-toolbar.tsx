/*
 * Lays out the sender's buttons: attachments, settings, voice, and a place at the end that sends
 * or stops. It holds no state of its own; the props and the voice state decide which buttons show,
 * and clicks go back through the callbacks.
 */
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import type { SenderVoice } from "../voice/use-voice-input";
import { VoiceButtons } from "../voice/voice-buttons";
import { isListening } from "../voice/voice-input";
import { VoiceStrip } from "../voice/voice-strip";
import styles from "./sender-toolbar.module.css";

interface SenderToolbarProps {
  readonly isPanelOpen: boolean;
  /** How many files go with the message. */
  readonly attachedCount: number;
  readonly onToggleAttachments: () => void;
  /** Nothing can be attached yet. */
  readonly disabled: boolean;
  /**
   * Alone decides whether the send button works; `disabled` has no part in it.
   */
  readonly canSend: boolean;
  readonly onSend: () => void;
  /**
   * Puts stop in the place of send, blocks the settings, and hides the voice buttons unless voice
   * is in use.
   */
  readonly isAnswering: boolean;
  readonly onStop: () => void;
  readonly voice: SenderVoice;
  /** Without it, there is nothing to set. */
  readonly onOpenSettings: (() => void) | undefined;
}

export function SenderToolbar(props: SenderToolbarProps) {
  const { isPanelOpen, attachedCount, voice } = props;
  const t = useTranslate();
  // While one dictates, neither send nor stop is drawn, and the voice buttons keep working even
  // under `disabled`.
  const isDictating = isListening(voice.state);
  // Preventing the default of `mousedown` is what keeps the focus; the click itself still fires.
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
      <VoiceStrip state={voice.state} />
      {props.onOpenSettings && (
        <IconButton
          label={t("chat.sender.ai-settings")}
          icon="i-hugeicons:preference-horizontal"
          tooltipSide="top"
          disabled={props.disabled || props.isAnswering}
          onClick={props.onOpenSettings}
        />
      )}
      {(!props.isAnswering || voice.state.kind !== "idle") && (
        <VoiceButtons voice={voice} disabled={props.disabled && !isDictating} mainClassName={styles.main} />
      )}
      {isDictating ? null : props.isAnswering ? (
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
