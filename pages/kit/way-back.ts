import type { Dispose } from "#/base/lifetime";
import { dialog, isInDialog, isKeyboardFree } from "./keyboard-holder";

/** Menus and the like are gone once something has been chosen in them. */
const passing = "[data-slot$=-content]";
const focusable = ":is(a[href], button, input, select, textarea, summary, [contenteditable], [tabindex])";

/** What had the keyboard last, and all that lies around it. */
let place: readonly HTMLElement[] = [];
/** The same outside all dialogs, of which one may follow another. */
let placeOnPage: readonly HTMLElement[] = [];

/** By the way back from each dialog that is open, what had the keyboard on the page before. */
const openers = new Map<readonly HTMLElement[], HTMLElement | undefined>();

/** Where people go on after the dialogs that are open, if not where they were before. */
let nextPlace: HTMLElement | undefined;

/** What is taken away from the page takes the dialogs with it that belong to it. */
export function dialogOpeners(): readonly HTMLElement[] {
  return [...openers.values()].filter((opener) => opener !== undefined);
}

/** Knows from now on where the keyboard is. */
export function watchPlace(): Dispose {
  const follow = ({ target }: FocusEvent) => remember(target as HTMLElement);
  addEventListener("focusin", follow);
  return () => removeEventListener("focusin", follow);
}

/** Gives the keyboard to a control. Whoever is in a dialog gets there when that is closed. */
export function goOnAt(control: HTMLElement): void {
  if (isInDialog()) nextPlace = control;
  else control.focus({ preventScroll: true });
}

/**
 * Answers how to give the keyboard back to what has it now. If that is gone by then, the nearest control that is left gets
 * it, unless somebody else has taken it. The limit is what may go as a whole, and leaves nothing to come back to then.
 */
export function keepPlace(limit: HTMLElement = document.body): () => void {
  remember(document.activeElement as HTMLElement);
  const way = [...place, ...placeOnPage].filter((element) => limit.contains(element));
  openers.set(way, placeOnPage[0]);
  return () => {
    openers.delete(way);
    queueMicrotask(() => goBack(way)); // not before the page has changed
  };
}

function remember(control: HTMLElement): void {
  if (control === document.body || control.closest(passing)) return;
  place = withSurroundings(control);
  if (!control.closest(dialog)) placeOnPage = place;
}

/** Beside each one its neighbours: a row may be gone by the time when people come back to it. */
function withSurroundings(element: HTMLElement): readonly HTMLElement[] {
  const { parentElement: parent, nextElementSibling: next, previousElementSibling: previous } = element;
  if (!parent || parent === document.body) return [element];
  const neighbours = [next, previous].filter((each) => each instanceof HTMLElement);
  return [element, ...neighbours, ...withSurroundings(parent)];
}

function goBack(way: readonly HTMLElement[]): void {
  const leadsToDialog = way.some((element) => element.isConnected && element.matches(dialog));
  const next = leadsToDialog ? undefined : nextPlace;
  if (!leadsToDialog) nextPlace = undefined;
  if (isKeyboardFree()) next?.focus({ preventScroll: true });
  if (!isKeyboardFree()) return;
  for (const control of controlsOn(way)) {
    control.focus({ preventScroll: true }); // does nothing for what is hidden or switched off
    if (!isKeyboardFree()) return;
  }
}

function* controlsOn(way: readonly HTMLElement[]): Generator<HTMLElement> {
  for (const element of way.filter(({ isConnected }) => isConnected)) {
    if (element.matches(focusable)) yield element;
    // A canvas has keys of its own, and moves to whatever gets the keyboard in it.
    if (element.closest("[role=application]")) continue;
    yield* element.querySelectorAll<HTMLElement>(`${focusable}:not([tabindex="-1"])`);
  }
}
