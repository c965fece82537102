import { frameEntry } from "./foreign-documents/keep-keyboard";

/** Nobody sees what has come, changed or moved, and presses it, in less. Some double clicks are as slow. */
export const seeMs = 700;

const presses = ["pointerdown", "mousedown", "click", "keydown"];

/** What one has to see before a press there counts: single buttons, or the whole page. */
const looks = new WeakMap<EventTarget, { readonly ms: number; readonly endsAt: number }>();

/** When anything but such a button was last pressed. That may have moved what one sees. */
let pressedAt = -Infinity;
/** When the keys last went on from there, or came from a frame: nobody has chosen where they lead. */
let ledAt = -Infinity;

/**
 * Keeps a button from being pressed by somebody who can't have seen it. What a stranger has written can bring it under the
 * pointer, or change what it says, between the two clicks of a double click, and lead to it by the Tab key. Give it as the
 * `ref` of the button.
 */
export function unhurried(button: HTMLElement | null): void {
  if (!button) return;
  giveTimeToSee(button);
  const words = new MutationObserver(() => giveTimeToSee(button));
  words.observe(button, { characterData: true, childList: true, subtree: true });
}

/** Takes no press there before one has had the time to see what has come, and none of somebody who presses on and on. */
export function giveTimeToSee(place: HTMLElement, ms = seeMs): void {
  const page = place.ownerDocument.defaultView!;
  for (const name of presses) page.addEventListener(name, hear, true);
  page.addEventListener(frameEntry, notePress);
  page.addEventListener("focus", noteLead);
  looks.set(place, { ms, endsAt: performance.now() + ms });
}

/** Begins that time anew, unless a press there has counted. */
export function giveTimeAgain(place: EventTarget): void {
  const look = looks.get(place);
  if (look) looks.set(place, { ...look, endsAt: performance.now() + look.ms });
}

function notePress(): void {
  pressedAt = ledAt = performance.now();
}

function noteLead(): void {
  ledAt = performance.now();
}

/** Hears of each press, and of each key, before anything else on the page does. */
function hear(event: Event): void {
  if (!event.isTrusted) return; // our own code clicks on links, to save files
  const { body } = (event.currentTarget as Window).document;
  const places = event.composedPath().filter((place) => looks.has(place));
  const button = places.find((place) => place !== body);
  const isPress = event.type !== "keydown" || pressesSomething(event as KeyboardEvent);
  if (isPress && !button) notePress();
  else if (isPress && isBlind(event as UIEvent)) giveTimeAgain(button!);
  else if (!isPress && isJust(pressedAt)) noteLead();

  const unseen = places.find((place) => performance.now() < looks.get(place)!.endsAt);
  if (!unseen) return void looks.delete(body);
  giveTimeAgain(unseen); // whoever presses or types on and on doesn't look
  if (isPress) refuse(event, unseen as HTMLElement);
}

function refuse(press: Event, unseen: HTMLElement): void {
  press.preventDefault();
  press.stopImmediatePropagation();
  // The keyboard would stay in a frame, which could go on moving what is around it.
  if (press.type === "pointerdown") (press.currentTarget as Window).focus();
  unseen.animate({ opacity: [0.4, 1] }, looks.get(unseen)!.ms); // so one sees that it isn't broken
}

const isJust = (time: number) => performance.now() - time < seeMs;

/** Tells whether something else was pressed just before, so that the button may have moved since. */
function isBlind({ type, detail }: UIEvent): boolean {
  if (type === "pointerdown") return isJust(pressedAt);
  if (type === "keydown") return isJust(ledAt);
  return detail > 1; // the first click of a double click met another button
}

const pressesSomething = ({ key, target }: KeyboardEvent) =>
  key === "Enter" || (key === " " && (target as Element).localName === "button");
