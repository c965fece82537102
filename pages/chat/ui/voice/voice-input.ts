import { cell, type Readable } from "#/base/cell";
import type { Disposable } from "#/base/lifetime";
import type { PageTextKey } from "#/texts/page-texts";
import { openMicrophone, type Recording } from "./microphone";
import { speechFailureText, transcribeSpeech } from "./transcribe-speech";

export type VoiceState =
  | { readonly kind: "idle" }
  /** The browser or the system may ask the user. */
  | { readonly kind: "requesting-permission" }
  | { readonly kind: "recording"; readonly recording: Recording }
  | { readonly kind: "recognizing" }
  /** A clip that was recorded is kept for another try. */
  | { readonly kind: "failed"; readonly reason: PageTextKey; readonly clip?: Blob };

/** Tells whether a text is on its way. */
export function isListening({ kind }: VoiceState): boolean {
  return kind !== "idle" && kind !== "failed";
}

interface VoiceInputOptions {
  readonly open?: (signal: AbortSignal) => Promise<Recording>;
  readonly transcribe?: (clip: Blob, signal: AbortSignal) => Promise<string>;
}

const longestRecordingMs = 60_000;

/** Turns speech into text: asks for the microphone, records, and has the clip recognized. */
export class VoiceInput implements Disposable {
  readonly $: { readonly state$: Readable<VoiceState> };

  readonly #state$ = cell<VoiceState>({ kind: "idle" });
  readonly #open: (signal: AbortSignal) => Promise<Recording>;
  readonly #transcribe: (clip: Blob, signal: AbortSignal) => Promise<string>;
  /** Ends with the step, and everything that the step has begun ends with it. */
  #step = new AbortController();
  #take: (transcript: string) => void = () => {};

  constructor({ open = openMicrophone, transcribe = transcribeSpeech }: VoiceInputOptions = {}) {
    this.$ = { state$: this.#state$ };
    this.#open = open;
    this.#transcribe = transcribe;
  }

  /** `take` gets what was said, unless the user cancels. */
  async start(take = this.#take): Promise<void> {
    this.#take = take;
    const signal = this.#enter({ kind: "requesting-permission" });
    try {
      const recording = await this.#open(signal);
      if (signal.aborted) return;
      this.#state$.set({ kind: "recording", recording });
      const timer = setTimeout(() => void this.stop(), longestRecordingMs);
      signal.addEventListener("abort", () => clearTimeout(timer));
    } catch (error) {
      if (signal.aborted) return;
      console.warn("[voice] the microphone can't be used", error);
      this.#enter({ kind: "failed", reason: "chat.sender.voice-error-microphone" });
    }
  }

  /** Ends the recording and has it recognized. */
  async stop(): Promise<void> {
    const state = this.#state$.peek();
    if (state.kind === "recording") await this.#recognize(state.recording.clip());
  }

  /** Sends the clip again that was not recognized. Without one, records anew. */
  async retry(): Promise<void> {
    const state = this.#state$.peek();
    if (state.kind !== "failed") return;
    await (state.clip ? this.#recognize(state.clip) : this.start());
  }

  cancel(): void {
    this.#enter({ kind: "idle" });
  }

  dispose(): void {
    this.cancel();
  }

  async #recognize(clip: Blob): Promise<void> {
    const signal = this.#enter({ kind: "recognizing" });
    try {
      const transcript = await this.#transcribe(clip, signal);
      if (signal.aborted) return;
      this.#enter({ kind: "idle" });
      this.#take(transcript);
    } catch (error) {
      if (signal.aborted) return;
      console.warn("[voice] nothing was recognized", error);
      this.#enter({ kind: "failed", reason: speechFailureText(error), clip });
    }
  }

  #enter(state: VoiceState): AbortSignal {
    this.#step.abort();
    this.#step = new AbortController();
    this.#state$.set(state);
    return this.#step.signal;
  }
}
