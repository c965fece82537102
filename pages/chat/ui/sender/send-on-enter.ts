import type { KeyboardEvent } from "react";
import { isComposing } from "#/pages/kit/is-composing";

/** Enter sends; with any other key held it does what it does elsewhere, such as beginning a new line. */
export function sendOnEnter(event: KeyboardEvent, send: () => void): void {
  if (!event.ctrlKey && !event.altKey && !event.metaKey) sendUnlessShift(event, send);
}

/** Enter sends, whatever else is held but Shift. */
export function sendUnlessShift(event: KeyboardEvent, send: () => void): void {
  if (event.key !== "Enter" || event.shiftKey || isComposing(event)) return;
  event.preventDefault();
  send();
}
