/** So long nobody must have pressed anything on a page that comes into sight again. */
const backMs = 300;

/**
 * Takes no press on the page until the user has had time to see it. Pages from anywhere can open it, and bring it forth again,
 * under the pointer of somebody who clicks as fast as they can, in a game: what a link asks for would be sent at once, and what
 * is secret copied. At first it takes longer to read. Where a link has filled the page in, whoever goes on typing there doesn't
 * read either.
 */
export function awaitCalm(firstMs: number, isFilledIn: boolean): void {
  let pauseMs = firstMs;
  let calmAt = 0;
  const pause = () => {
    calmAt = performance.now() + pauseMs;
  };
  const refuse = (event: Event) => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  const press = (event: Event) => {
    if (performance.now() >= calmAt) {
      pauseMs = backMs;
      return;
    }
    const isLetter = event instanceof KeyboardEvent && !pressesSomething(event);
    if (!isLetter || isFilledIn) pause();
    if (!isLetter) refuse(event);
    document.body.animate({ opacity: [0.5, 1] }, pauseMs); // so one sees that it isn't broken
  };
  const follow = (event: Event) => {
    if (performance.now() < calmAt) refuse(event);
  };
  for (const name of ["pointerdown", "keydown"]) addEventListener(name, press, true);
  for (const name of ["mousedown", "click"]) addEventListener(name, follow, true);
  document.addEventListener("visibilitychange", pause);
  pause();
}

const pressesSomething = ({ key, target }: KeyboardEvent) =>
  key === "Enter" || (key === " " && target instanceof HTMLButtonElement);
