/** So long nobody must have pressed anything. */
const calmMs = 1000;

/**
 * Takes no press on the page until the user has had time to see it. A link from anywhere can fill a page in, and open it under
 * the pointer of somebody who clicks as fast as they can, in a game: what the link asks for would be sent at once.
 */
export function awaitCalm(): void {
  const waiting = new AbortController();
  const options = { capture: true, signal: waiting.signal };
  let pressedAt = performance.now();
  const refuse = (event: Event) => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  const press = (event: Event) => {
    const now = performance.now();
    if (now - pressedAt >= calmMs) return waiting.abort();
    if (event instanceof KeyboardEvent && !pressesSomething(event)) return;
    pressedAt = now;
    refuse(event);
    document.body.animate({ opacity: [0.5, 1] }, calmMs); // so one sees that it isn't broken
  };
  for (const name of ["pointerdown", "keydown"]) addEventListener(name, press, options);
  for (const name of ["mousedown", "click"]) addEventListener(name, refuse, options);
  document.addEventListener("visibilitychange", () => (pressedAt = performance.now()), options);
}

const pressesSomething = ({ key, target }: KeyboardEvent) =>
  key === "Enter" || (key === " " && target instanceof HTMLButtonElement);
