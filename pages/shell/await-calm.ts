/** So long nobody must have pressed anything on a page that comes into sight again. */
const backMs = 300;

let pauseMs = 0;
let calmAt = 0;
let countsLetters = false;

/**
 * Takes no press on a new page until the user has had time to see it. Pages from anywhere can open it, and bring it forth again,
 * under the pointer of somebody who clicks as fast as they can, in a game: what a link asks for would be sent at once, and what
 * is secret copied. At first it takes longer to read. Where a link has filled the page in, whoever goes on typing there doesn't
 * read either.
 */
export function awaitCalmOnNewPage(firstMs: number, isFilledIn: boolean): void {
  countsLetters = isFilledIn;
  addEventListener("paste", press, true); // on a canvas, that adds scripts
  awaitCalm(firstMs);
  document.addEventListener("visibilitychange", () => awaitCalm(backMs));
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
    countsLetters = false;
    return;
  }
  const isLetter = event instanceof KeyboardEvent && !pressesSomething(event);
  if (!isLetter || countsLetters) calmAt = performance.now() + pauseMs;
  if (isLetter) return;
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
