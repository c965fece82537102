/*
 * Plays scroll events of a frame's holder and of the text around it on a stopped clock, and checks
 * when presses count and where things stand.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { countsAfter, stopClock, wait } from "#/pages/client/test-presses";
import { seeMs } from "#/pages/client/unhurried";
import { keepPlaces } from "./keep-places";

test("presses wait for what a frame has moved, and not for somebody who scrolls on", () => {
  stopClock();
  const text = document.body.appendChild(document.createElement("div"));
  text.innerHTML = `<button></button><div class="holds-frame"><iframe></iframe></div>`;
  const [button, holder] = text.children as unknown as [HTMLElement, HTMLElement];
  // The same object is returned at each reading, so changing `isActive` below ends the user's
  // activity in the frame.
  const activation = { configurable: true, value: { isActive: true } };
  Object.defineProperty(navigator, "userActivation", activation);
  vi.spyOn(document, "activeElement", "get").mockReturnValue(holder.firstElementChild);
  onTestFinished(() => {
    Reflect.deleteProperty(navigator, "userActivation");
    text.remove();
  });
  const scroll = (place: HTMLElement, top: number) => {
    place.scrollTop = top;
    place.dispatchEvent(new Event("scroll"));
  };
  keepPlaces();

  scroll(text, 100);
  expect(countsAfter(0, button)).toBe(true);
  scroll(holder, 50);
  scroll(text, 150);
  // The first refused press starts the wait again, so the second fails too.
  expect([seeMs - 1, seeMs - 1, seeMs].map((ms) => countsAfter(ms, button))).toEqual([false, false, true]);

  wait(10_000);
  scroll(holder, 50);
  scroll(text, 100);
  wait(seeMs - 100);
  scroll(text, 150);
  // The later scroll must not prolong the wait, as it comes too long after the last movement.
  expect(countsAfter(100, button)).toBe(true);

  wait(10_000);
  scroll(holder, 50);
  // Steps of 100 ms look like gliding, but stop counting as the frame's after 1000 ms. The other
  // 2000 ms are the user's own.
  for (let top = 0; top < 3000; top += 100) {
    wait(100);
    scroll(text, top);
  }
  expect(countsAfter(0, button)).toBe(true);

  activation.value.isActive = false;
  scroll(holder, 50);
  // Without activity the holder goes back to 0 and the text to its last known place, 2900.
  expect([holder.scrollTop, text.scrollTop, countsAfter(0, button)]).toEqual([0, 2900, true]);
});
