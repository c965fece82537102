import { type ActionDispatch, type RefObject, useEffect, useState } from "react";
import { useValue } from "#/pages/kit/use-value";
import type { SenderEvent } from "../sender/sender-state";
import { VoiceInput, type VoiceState } from "./voice-input";

interface VoiceTarget {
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

/** Lets the user dictate into the sender, where the cursor stands. */
export function useVoiceInput({ field, text, dispatch, occasion }: VoiceTarget): SenderVoice {
  const [input] = useState(() => new VoiceInput());
  const state = useValue(input.$.state$);
  useEffect(() => () => input.cancel(), [input, occasion]);
  return {
    state,
    start() {
      const { selectionStart = text.length, selectionEnd = selectionStart } = field.current ?? {};
      const selection = { start: selectionStart, end: selectionEnd, value: text };
      void input.start((transcript) => {
        dispatch({ kind: "dictated", transcript, selection });
        field.current?.focus();
      });
    },
    stop: () => void input.stop(),
    retry: () => void input.retry(),
    cancel: () => input.cancel(),
  };
}
