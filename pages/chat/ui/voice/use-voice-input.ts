import { type ActionDispatch, type RefObject, useEffect, useState } from "react";
import { SharedStores } from "#/base/shared-stores";
import { useValue } from "#/pages/kit/use-value";
import type { SenderEvent } from "../sender/sender-state";
import { SenderVoiceInput } from "./sender-voice-input";
import type { VoiceState } from "./voice-input";

interface VoiceTarget {
  /** The same for the sender's whole life. */
  readonly conversationId: string | undefined;
  /** Where the cursor is: the message, or a place of an agent's sample message. */
  readonly field: RefObject<HTMLTextAreaElement | HTMLInputElement | null>;
  readonly text: string;
  readonly dispatch: ActionDispatch<[SenderEvent]>;
  /** A recording ends when this changes. */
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

/**
 * By conversation. What is being said goes on when another sender takes the place of this one, as when an agent is chosen,
 * and a clip is recognized though its conversation was left.
 */
const inputs = new SharedStores<SenderVoiceInput>();

/** Lets the user dictate into the sender, where the cursor stands. */
export function useVoiceInput(target: VoiceTarget): SenderVoice {
  const { conversationId, field, text, dispatch, occasion } = target;
  const key = conversationId ?? "";
  const [input] = useState(() => inputs.acquire(key, () => new SenderVoiceInput(conversationId)));
  const state = useValue(input.$.state$);
  useEffect(() => input.speakTo({ field, dispatch, occasion }), [input, field, dispatch, occasion]);
  useEffect(() => () => inputs.release(key, input.hasClip), [input, key]);
  return {
    state,
    start() {
      const { value = text, selectionStart, selectionEnd, dataset } = field.current ?? {};
      const start = selectionStart ?? value.length;
      const slot = dataset?.["slot"] === undefined ? undefined : Number(dataset["slot"]);
      void input.dictate({ start, end: selectionEnd ?? start, value, slot });
    },
    stop: () => void input.stop(),
    retry: () => void input.retry(),
    cancel: () => input.cancel(),
  };
}
