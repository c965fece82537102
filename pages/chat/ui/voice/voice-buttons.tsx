import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import type { PageTranslate } from "#/texts/page-texts";
import type { SenderVoice } from "./use-voice-input";

interface VoiceButtonsProps {
  readonly voice: SenderVoice;
  readonly disabled: boolean;
  /** Of the button that ends a recording, as the next thing to do. */
  readonly mainClassName: string | undefined;
}

/** What the user can do next with the voice input, and the way out of it. */
export function VoiceButtons({ voice, disabled, mainClassName }: VoiceButtonsProps) {
  const t = useTranslate();
  const { state, cancel } = voice;
  return (
    <>
      {/* One button for every step, so that it keeps the keyboard's focus. */}
      <IconButton
        tooltipSide="top"
        disabled={disabled}
        className={state.kind === "recording" ? mainClassName : undefined}
        {...nextStep(voice, t)}
      />
      {state.kind !== "idle" && (
        <IconButton
          tooltipSide="top"
          label={t("chat.sender.voice-cancel")}
          icon="i-hugeicons:cancel-01"
          onClick={cancel}
        />
      )}
    </>
  );
}

function nextStep({ state, start, stop, retry, cancel }: SenderVoice, t: PageTranslate) {
  const stopButton = {
    label: t("chat.sender.voice-stop"),
    icon: "i-material-symbols:stop-rounded",
    onClick: stop,
  };
  switch (state.kind) {
    case "idle":
      return { label: t("chat.sender.voice-input"), icon: "i-hugeicons:mic-01", onClick: start };
    case "requesting-permission":
      return { ...stopButton, busy: true };
    case "recording":
      return stopButton;
    case "recognizing":
      return {
        label: t("chat.sender.voice-cancel-recognition"),
        icon: "i-hugeicons:loading-03 is-spinning",
        onClick: cancel,
      };
    case "failed":
      return {
        label: t("chat.sender.voice-retry-recognition-with-error", { error: t(state.reason) }),
        icon: "i-hugeicons:refresh",
        onClick: retry,
      };
  }
}
