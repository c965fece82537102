import { useTranslate } from "#/pages/kit/use-translate";
import type { VoiceState } from "./voice-input";
import { VoiceWaveform } from "./voice-waveform";
import styles from "./voice-strip.module.css";

/** How it goes with the voice input, in as much room as there is. */
export function VoiceStrip({ state }: { readonly state: VoiceState }) {
  const t = useTranslate();
  switch (state.kind) {
    case "idle":
      return <span className={styles.strip} />;
    case "failed":
      return (
        <span role="alert" className={styles.strip} data-failed>
          {t(state.reason)}
        </span>
      );
    case "requesting-permission":
    case "recording":
    case "recognizing":
      return (
        <div className={styles.strip}>
          <VoiceWaveform recording={state.kind === "recording" ? state.recording : undefined} />
        </div>
      );
  }
}
