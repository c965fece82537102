import type { ActionDispatch, RefObject } from "react";
import type { Dispose } from "#/base/lifetime";
import { changeDraft } from "../sender/change-draft";
import type { SenderEvent } from "../sender/sender-state";
import type { TextSelection } from "./insert-transcript";
import { VoiceInput } from "./voice-input";

/** A sender that shows. */
interface Listener {
  readonly field: RefObject<HTMLElement | null>;
  readonly dispatch: ActionDispatch<[SenderEvent]>;
  /** A recording ends when this changes. */
  readonly occasion: unknown;
}

/** What is said in one conversation: for the sender that shows by then, or else for its draft. */
export class SenderVoiceInput extends VoiceInput {
  readonly #conversationId: string | undefined;
  #listener: Listener | undefined;
  #last: Listener | undefined;

  constructor(conversationId: string | undefined, options?: ConstructorParameters<typeof VoiceInput>[0]) {
    super(options);
    this.#conversationId = conversationId;
  }

  /** Something was said that isn't a text yet. */
  get hasClip(): boolean {
    const state = this.$.state$.peek();
    return state.kind === "recognizing" || (state.kind === "failed" && state.clip !== undefined);
  }

  speakTo(listener: Listener): Dispose {
    // What was said already stays here, as what was written does.
    if (this.#last && this.#last.occasion !== listener.occasion && !this.hasClip) this.cancel();
    this.#last = this.#listener = listener;
    return () => void (this.#listener = undefined);
  }

  async dictate(selection: TextSelection): Promise<void> {
    await this.start((transcript) => {
      const event = { kind: "dictated", transcript, selection } as const;
      if (!this.#listener) return changeDraft(this.#conversationId, event);
      this.#listener.dispatch(event);
      this.#listener.field.current?.focus();
    });
  }
}
