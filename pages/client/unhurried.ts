import type { Dispose } from "#/base/lifetime";

/** Nobody reads what a button says, and presses it, in less. */
const readMs = 500;

/**
 * Keeps a button from being pressed by somebody who can't have read it. A document from outside can have it come under the
 * pointer, or change what it says, between the two clicks of a double click. Give it as the `ref` of the button.
 */
export function unhurried(button: HTMLElement | null): Dispose | undefined {
  if (!button) return undefined;
  let changedAt = performance.now();
  const words = new MutationObserver(() => (changedAt = performance.now()));
  words.observe(button, { characterData: true, childList: true, subtree: true });
  const press = (event: Event) => {
    if (performance.now() - changedAt >= readMs) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  button.addEventListener("click", press, true);
  return () => {
    words.disconnect();
    button.removeEventListener("click", press, true);
  };
}
