import type { Dispose } from "#/base/lifetime";

/** Nobody reads what a button says, and presses it, in less. */
const readMs = 500;

/** What a press has brought under the pointer comes as a surprise, and some double clicks are slow. */
const surpriseMs = 700;
let movedAt = -Infinity;

// Links lead to other places of a text, and what unfolds moves all around it.
const hear = ({ target }: Event) => {
  const pressed = target instanceof Element && target.closest("a, summary, button");
  if (pressed && pressed.localName !== "button") movedAt = performance.now();
};
document.addEventListener("click", hear, true);

/** Tells whether a press has just moved what one sees, or may have. */
export const hasJustMoved = (): boolean => performance.now() - movedAt < surpriseMs;

/**
 * Keeps a button from being pressed by somebody who can't have read it. A document from outside can have it come under the
 * pointer, or change what it says, between the two clicks of a double click, and lead to it by the Tab key. Give it as the
 * `ref` of the button.
 */
export function unhurried(button: HTMLElement | null): Dispose | undefined {
  if (!button) return undefined;
  let changedAt = performance.now();
  const words = new MutationObserver(() => (changedAt = performance.now()));
  words.observe(button, { characterData: true, childList: true, subtree: true });
  let focusedAt = -Infinity;
  const focus = () => {
    focusedAt = performance.now();
  };
  const press = (event: MouseEvent) => {
    const isByKey = event.detail === 0;
    const isRead = performance.now() - Math.max(changedAt, isByKey ? focusedAt : -Infinity) >= readMs;
    if (isRead && !hasJustMoved()) return;
    changedAt = performance.now(); // whoever clicks on and on doesn't read either
    button.animate({ opacity: [0.4, 1] }, readMs); // so one sees that it isn't broken
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  button.addEventListener("focus", focus);
  button.addEventListener("click", press, true);
  return () => {
    words.disconnect();
    button.removeEventListener("focus", focus);
    button.removeEventListener("click", press, true);
  };
}
