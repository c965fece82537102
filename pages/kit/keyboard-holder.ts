/** Nothing on the page has the keyboard, so that whatever could use it may take it. */
export function isKeyboardFree(): boolean {
  return document.activeElement === document.body;
}

export function isSomebodyWriting(): boolean {
  return document.activeElement?.matches("input, textarea, [contenteditable=true]") ?? false;
}
