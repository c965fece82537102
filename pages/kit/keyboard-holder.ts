/** Whatever keeps the keyboard to itself while it is open. */
export const dialog = "[role$=dialog]";

/** Nothing on the page has the keyboard, so that whatever could use it may take it. */
export function isKeyboardFree(): boolean {
  return document.activeElement === document.body;
}

export function isSomebodyWriting(): boolean {
  return document.activeElement?.matches("input, textarea, [contenteditable=true]") ?? false;
}

export function isInDialog(): boolean {
  return document.activeElement?.closest(dialog) != null;
}
