import type { Dispose } from "#/base/lifetime";

/** Menus and the like are gone once something has been chosen in them. */
const passing = "[data-slot$=-content]";
const focusable = ":is(a[href], button, input, select, textarea, summary, [contenteditable], [tabindex])";

/** What had the keyboard last, and all that lies around it. */
let place: readonly HTMLElement[] = [];
/** The same outside all dialogs, of which one may follow another. */
let placeOnPage: readonly HTMLElement[] = [];

/** Knows from now on where the keyboard is. */
export function watchPlace(): Dispose {
  const follow = ({ target }: FocusEvent) => remember(target as HTMLElement);
  addEventListener("focusin", follow);
  return () => removeEventListener("focusin", follow);
}

/**
 * Answers how to give the keyboard back to what has it now. If that is gone by then, the nearest control that is left gets
 * it, unless somebody else has taken it.
 */
export function keepPlace(): () => void {
  remember(document.activeElement as HTMLElement);
  const way = [...place, ...placeOnPage];
  // Not before the page has changed.
  return () => queueMicrotask(() => goBack(way));
}

function remember(control: HTMLElement): void {
  if (control === document.body || control.closest(passing)) return;
  place = withSurroundings(control);
  if (!control.closest("[role$=dialog]")) placeOnPage = place;
}

function withSurroundings(element: HTMLElement): readonly HTMLElement[] {
  const { parentElement: parent } = element;
  return parent && parent !== document.body ? [element, ...withSurroundings(parent)] : [element];
}

function goBack(way: readonly HTMLElement[]): void {
  const isTaken = () => document.activeElement !== document.body;
  if (isTaken()) return;
  for (const control of controlsOn(way)) {
    control.focus({ preventScroll: true }); // does nothing for what is hidden or switched off
    if (isTaken()) return;
  }
}

function* controlsOn(way: readonly HTMLElement[]): Generator<HTMLElement> {
  for (const element of way.filter(({ isConnected }) => isConnected)) {
    if (element.matches(focusable)) yield element;
    yield* element.querySelectorAll<HTMLElement>(`${focusable}:not([tabindex="-1"])`);
  }
}
