import type { KeyboardEvent } from "react";

/**
 * Tells whether a key belongs to an input method, which turns several keys into one character. Its Enter takes a
 * suggestion over: it must not send or submit anything.
 */
export function isComposing({ nativeEvent, keyCode }: KeyboardEvent): boolean {
  // Safari ends the composition before it reports the key that did so; only the old code still tells.
  return nativeEvent.isComposing || keyCode === 229;
}
