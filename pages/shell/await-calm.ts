/** So long nobody must have pressed anything: on a page that is new to the user, and on one that comes into sight again. */
const calm = { filledInMs: 1000, newMs: 500, backMs: 300 };

let pauseMs = 0;
let calmAt = 0;

/**
 * Takes no press on a new page until the user has had time to see it. Pages from anywhere can open it, and bring it forth again,
 * under the pointer of somebody who clicks as fast as they can, in a game: what a link asks for would be sent at once, and what
 * is secret copied. A page that its link has filled in takes longer to read.
 */
export function awaitCalmOnNewPage(isFilledIn: boolean): void {
  awaitCalm(isFilledIn ? calm.filledInMs : calm.newMs);
  document.addEventListener("visibilitychange", () => awaitCalm(calm.backMs));
}

/** Takes no press on the page until nobody has pressed anything for so long. */
export function awaitCalm(ms: number): void {
  for (const name of ["pointerdown", "keydown"]) addEventListener(name, press, true);
  for (const name of ["mousedown", "click"]) addEventListener(name, follow, true);
  pauseMs = Math.max(pauseMs, ms);
  calmAt = performance.now() + pauseMs;
}

function press(event: Event): void {
  if (performance.now() >= calmAt) {
    pauseMs = 0;
    return;
  }
  if (event instanceof KeyboardEvent && !pressesSomething(event)) return;
  calmAt = performance.now() + pauseMs;
  refuse(event);
  document.body.animate({ opacity: [0.5, 1] }, pauseMs); // so one sees that it isn't broken
}

function follow(event: Event): void {
  if (performance.now() < calmAt) refuse(event);
}

function refuse(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

const pressesSomething = ({ key, target }: KeyboardEvent) =>
  key === "Enter" || (key === " " && target instanceof HTMLButtonElement);
