import { vi } from "vitest";

const byUser = (event: Event) => Object.assign(event, { isTrusted: true });
const bubbling = { bubbles: true, cancelable: true, composed: true };

const point = (place: Element, type: string, detail = 0) =>
  place.dispatchEvent(byUser(new MouseEvent(type, { ...bubbling, detail })));

/** Clicks as a user does. What code clicks on needn't be seen. */
export function click(place: Element, count = 1): void {
  point(place, "pointerdown");
  point(place, "mousedown", count);
  point(place, "click", count);
}

/** A screen reader presses no key that a page could see. */
export const activate = (place: Element) => void point(place, "click");

/** Tells whether the page leaves the key to the browser. */
export const type = (place: Element, key: string): boolean =>
  place.dispatchEvent(byUser(new KeyboardEvent("keydown", { ...bubbling, key })));

export function enter(place: Element): void {
  if (type(place, "Enter")) activate(place);
}

/** Long ago: whoever has noted it, as React does, would wait for a time that is still to come. */
let time = performance.now() - 1_000_000;

/** Whoever presses something in a test needs its own clock, by which all earlier presses are over. */
export function stopClock(): void {
  vi.spyOn(performance, "now").mockImplementation(() => time);
  click(document.body); // now the last press is none of another test, which would be later than this time
  wait(10_000);
}

export function wait(ms: number): void {
  time += ms;
}

/** Tells whether a press counts that comes so much later. */
export function countsAfter(ms: number, button: Element, press: (place: Element) => void = click): boolean {
  wait(ms);
  const pressed = vi.fn();
  button.addEventListener("click", pressed);
  press(button);
  button.removeEventListener("click", pressed);
  return pressed.mock.calls.length === 1;
}
