import type { Dispose } from "#/base/lifetime";

/** For so long after it was clicked, a browser lets a frame take the keyboard by itself. */
const clickCountsMs = 5000;

/** A page may want it at its start. */
const mostThefts = 2;

/** So often one looks whether a frame has taken it from another, since no event tells. */
const lookMs = 20;

interface FrameContent {
  /** Gives the keyboard to what had it last in the frame. */
  readonly takeKeyboard: () => void;
  /** Calls back if the user has just done something in the frame. No other can take the keyboard. */
  readonly ifUsed: (then: () => void) => void;
}

/** The user has come to a frame, or pressed something in it. */
export const frameEntry = "frameentry";

/** Tells the other frames that the user has come to this one, which gets the keyboard back if they take it. */
export function tellEntry(frame: HTMLIFrameElement, giveBack: () => void): void {
  frame.dispatchEvent(new CustomEvent(frameEntry, { bubbles: true, detail: giveBack }));
}

/**
 * Keeps a frame from taking the keyboard while somebody uses the page, or another frame: a document from outside would read
 * what they write. Meanwhile the frame is out of reach, so that the page sees when the pointer comes to it, or the Tab key
 * leads there.
 */
export function keepKeyboard(
  frame: HTMLIFrameElement,
  onThief: () => void,
  page: Window = window,
  content: FrameContent = { takeKeyboard: () => frame.contentWindow?.focus(), ifUsed: (then) => then() },
): Dispose {
  const { document } = page;
  let closed: ReturnType<typeof setTimeout> | undefined;
  let look: ReturnType<typeof setInterval> | undefined;
  let holder: EventTarget | null = null;
  let thefts = 0;
  const stop = () => {
    clearTimeout(closed);
    clearInterval(look);
  };
  const letIn = () => {
    if (closed === undefined) return;
    stop();
    closed = undefined;
    frame.inert = false;
  };
  const close = () => {
    if (frame.inert && closed === undefined) return; // for good, and not by us
    stop();
    closed = setTimeout(letIn, clickCountsMs);
    frame.inert = true;
  };
  const isOver = (event: Event) => {
    const { clientX: x, clientY: y } = event as PointerEvent;
    const { left, right, top, bottom } = frame.getBoundingClientRect();
    return x >= left && x <= right && y >= top && y <= bottom;
  };
  const takeBack = (giveBack: () => void, isHarmless = false) => {
    if (!isHarmless && ++thefts > mostThefts) onThief();
    giveBack();
  };
  const listeners = {
    keydown(event: Event) {
      if ((event as KeyboardEvent).key !== "Tab") return close();
      letIn();
      // Where it leads to a frame, nothing has the keyboard for a moment.
      setTimeout(() => document.activeElement === document.body || close());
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
      if (target !== page || document.activeElement !== frame) return;
      if (closed === undefined) return tellEntry(frame, content.takeKeyboard);
      // A moment later, since the browser is still about to take it there.
      setTimeout(() => {
        takeBack(() => {
          page.focus();
          if (holder instanceof HTMLElement) holder.focus({ preventScroll: true });
        });
      });
    },
    [frameEntry](event: Event) {
      if (event.target === frame) return;
      const { detail: giveBack } = event as CustomEvent<() => void>;
      content.ifUsed(() => {
        if (!frame.isConnected) return;
        close();
        if (closed === undefined) return;
        let isFirst = true; // the keyboard may still be on its way to where the user is
        look = setInterval(() => {
          if (document.activeElement === frame) takeBack(giveBack, isFirst);
          isFirst = false;
        }, lookMs);
      });
    },
  };
  for (const [name, listener] of Object.entries(listeners)) page.addEventListener(name, listener, true);
  return () => {
    stop();
    for (const [name, listener] of Object.entries(listeners)) page.removeEventListener(name, listener, true);
  };
}
