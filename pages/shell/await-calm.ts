import { decodeUrlText } from "#/base/url-path";
import { takeLinkRequest } from "#/pages/client/link-request";
import { routes } from "#/pages/client/routes";

let pauseMs = 0;
let calmAt = 0;

/**
 * Pages from anywhere can open ours under the pointer, or the keys, of somebody who plays a fast game there. Where a single press
 * would run a stranger's package, copy what is secret or send a link's words, it counts only once they have had time to read.
 * All other pages take every press at once.
 */
export function guardOpenedPage({ pathname, search }: URL | Location): void {
  const path = decodeUrlText(pathname).toLowerCase();
  const guarded = [`${routes.try}/`, routes.secrets, routes.imageGuide];
  const isGuarded = guarded.some((start) => path.startsWith(start));
  if (!isGuarded && !takeLinkRequest(new URLSearchParams(search))) return;
  awaitCalm(1000);
  document.addEventListener("visibilitychange", beginPause); // it may have opened unseen
}

/** Takes no press on the page until nobody has pressed anything for so long. */
export function awaitCalm(ms: number): void {
  for (const name of ["pointerdown", "keydown"]) addEventListener(name, press, true);
  for (const name of ["mousedown", "click"]) addEventListener(name, follow, true);
  pauseMs = Math.max(pauseMs, ms);
  beginPause();
}

function beginPause(): void {
  calmAt = performance.now() + pauseMs;
}

function press(event: Event): void {
  if (performance.now() >= calmAt) {
    pauseMs = 0;
    return;
  }
  beginPause(); // whoever presses on and on doesn't read
  if (event instanceof KeyboardEvent && !pressesSomething(event)) return;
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
