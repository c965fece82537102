import type { Dispose } from "#/base/lifetime";

/** For so long after it was clicked, a browser lets a frame take the keyboard by itself. */
const clickCountsMs = 5000;

/** A page may want it at its start. */
const mostThefts = 5;

/**
 * Gives the keyboard back when a frame takes it from somebody who is writing on the page, and would read the rest. Who
 * clicks into the frame or gets there by the Tab key wants to be there.
 */
export function keepKeyboard(frame: HTMLIFrameElement, onThief: () => void, page: Window = window): Dispose {
  const { document } = page;
  let holder: EventTarget | null = null;
  let lastUsed = -Infinity;
  let thefts = 0;
  const use = (event: Event) => {
    lastUsed = (event as KeyboardEvent).key === "Tab" ? -Infinity : performance.now();
  };
  const leave = ({ target }: Event) => (holder = target);
  const giveBack = () => {
    const isWanted = frame.matches(":hover") || performance.now() - lastUsed > clickCountsMs;
    if (document.activeElement !== frame || isWanted) return;
    // A moment later, since the browser is still about to take it there.
    setTimeout(() => {
      if (++thefts > mostThefts) onThief();
      page.focus();
      if (holder instanceof HTMLElement) holder.focus({ preventScroll: true });
    });
  };
  const listeners = { keydown: use, pointerdown: use, focusout: leave };
  for (const [name, listener] of Object.entries(listeners)) document.addEventListener(name, listener, true);
  page.addEventListener("blur", giveBack);
  return () => {
    for (const [name, listener] of Object.entries(listeners)) {
      document.removeEventListener(name, listener, true);
    }
    page.removeEventListener("blur", giveBack);
  };
}
