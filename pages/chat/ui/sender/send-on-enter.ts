import type { KeyboardEvent } from "react";
import { isComposing } from "#/pages/kit/is-composing";

/** Enter sends; with any other key held it does what it does elsewhere, such as beginning a new line. */
export function sendOnEnter(event: KeyboardEvent, send: () => void): void {
  const { key, shiftKey, ctrlKey, altKey, metaKey } = event;
  if (key !== "Enter" || shiftKey || ctrlKey || altKey || metaKey || isComposing(event)) return;
  event.preventDefault();
  send();
}
