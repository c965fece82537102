import { type ActionDispatch, type RefObject, useEffect, useState } from "react";
import { SharedStores } from "#/base/shared-stores";
import { useValue } from "#/pages/kit/use-value";
import type { SenderEvent } from "../sender/sender-state";
import type { TextSelection } from "./insert-transcript";
import { VoiceInput, type VoiceState } from "./voice-input";

interface VoiceTarget {
  /** The same for the sender's whole life. */
  readonly conversationId: string | undefined;
  readonly field: RefObject<HTMLTextAreaElement | null>;
  readonly text: string;
  readonly dispatch: ActionDispatch<[SenderEvent]>;
  /** What is under way ends when this changes. */
  readonly occasion: unknown;
}

/** What the sender's controls need of the voice input. */
export interface SenderVoice {
  readonly state: VoiceState;
  readonly start: () => void;
  readonly stop: () => void;
  readonly retry: () => void;
  readonly cancel: () => void;
}

type Listener = Pick<VoiceTarget, "field" | "dispatch" | "occasion">;

class SharedVoiceInput extends VoiceInput {
  #listener: Listener | undefined;

  /** From now on this sender gets what is said. */
  speakTo(listener: Listener): void {
    if (this.#listener && this.#listener.occasion !== listener.occasion) this.cancel();
    this.#listener = listener;
  }

  async dictate(selection: TextSelection): Promise<void> {
    await this.start((transcript) => {
      const { field, dispatch } = this.#listener!;
      dispatch({ kind: "dictated", transcript, selection });
      field.current?.focus();
    });
  }
}

/** A sender that takes the place of another one, as when an agent is chosen, gets what is being said. */
const inputs = new SharedStores<SharedVoiceInput>();

/** Lets the user dictate into the sender, where the cursor stands. */
export function useVoiceInput(target: VoiceTarget): SenderVoice {
  const { conversationId: key = "", field, text, dispatch, occasion } = target;
  const [input] = useState(() => inputs.acquire(key, () => new SharedVoiceInput()));
  const state = useValue(input.$.state$);
  useEffect(() => input.speakTo({ field, dispatch, occasion }), [input, field, dispatch, occasion]);
  useEffect(() => () => inputs.release(key), [key]);
  return {
    state,
    start() {
      const { selectionStart = text.length, selectionEnd = selectionStart } = field.current ?? {};
      void input.dictate({ start: selectionStart, end: selectionEnd, value: text });
    },
    stop: () => void input.stop(),
    retry: () => void input.retry(),
    cancel: () => input.cancel(),
  };
}
