import type { Dispose } from "#/base/lifetime";

/** For so long after it was clicked, a browser lets a frame take the keyboard by itself. */
const clickCountsMs = 5000;

/** A page may want it at its start. */
const mostThefts = 5;

/**
 * Keeps a frame from taking the keyboard while somebody uses the page: a document from outside would read what they write.
 * Meanwhile the frame is out of reach, so that the page sees when the pointer comes to it, or the Tab key leads there.
 */
export function keepKeyboard(frame: HTMLIFrameElement, onThief: () => void, page: Window = window): Dispose {
  const { document } = page;
  let closed: ReturnType<typeof setTimeout> | undefined;
  let holder: EventTarget | null = null;
  let thefts = 0;
  const letIn = () => {
    if (closed === undefined) return;
    clearTimeout(closed);
    closed = undefined;
    frame.inert = false;
  };
  const close = () => {
    if (frame.inert && closed === undefined) return; // for good, and not by us
    clearTimeout(closed);
    closed = setTimeout(letIn, clickCountsMs);
    frame.inert = true;
  };
  const isOver = (event: Event) => {
    const { clientX: x, clientY: y } = event as PointerEvent;
    const { left, right, top, bottom } = frame.getBoundingClientRect();
    return x >= left && x <= right && y >= top && y <= bottom;
  };
  const listeners = {
    keydown(event: Event) {
      if ((event as KeyboardEvent).key === "Tab") letIn();
      else close();
    },
    pointerdown(event: Event) {
      // A finger comes without moving. Its next touch arrives.
      const isTouch = (event as PointerEvent).pointerType === "touch";
      if (isTouch && closed !== undefined && isOver(event)) letIn();
      else close();
    },
    pointermove(event: Event) {
      if (closed !== undefined && isOver(event)) letIn();
    },
    focusout({ target }: Event) {
      holder = target;
    },
    blur({ target }: Event) {
      if (target !== page || document.activeElement !== frame || closed === undefined) return;
      // A moment later, since the browser is still about to take it there.
      setTimeout(() => {
        if (++thefts > mostThefts) onThief();
        page.focus();
        if (holder instanceof HTMLElement) holder.focus({ preventScroll: true });
      });
    },
  };
  for (const [name, listener] of Object.entries(listeners)) page.addEventListener(name, listener, true);
  return () => {
    clearTimeout(closed);
    for (const [name, listener] of Object.entries(listeners)) page.removeEventListener(name, listener, true);
  };
}
