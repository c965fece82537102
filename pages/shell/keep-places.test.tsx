import { expect, onTestFinished, test, vi } from "vitest";
import { click } from "#/pages/client/test-presses";
import { seeMs } from "#/pages/client/unhurried";
import { keepPlaces } from "./keep-places";

test("presses wait for what a frame has moved, and not for somebody who scrolls on", () => {
  let time = performance.now() - 1_000_000; // all of it is over for the tests that follow in this window
  const now = vi.spyOn(performance, "now").mockImplementation(() => time);
  const text = document.body.appendChild(document.createElement("div"));
  text.innerHTML = `<button></button><div class="holds-frame"><iframe></iframe></div>`;
  const [button, holder] = text.children as unknown as [HTMLElement, HTMLElement];
  const activation = { configurable: true, value: { isActive: true } };
  Object.defineProperty(navigator, "userActivation", activation);
  const focus = vi.spyOn(document, "activeElement", "get").mockReturnValue(holder.firstElementChild);
  onTestFinished(() => {
    for (const spy of [now, focus]) spy.mockRestore();
    Reflect.deleteProperty(navigator, "userActivation");
    text.remove();
  });
  const pressed = vi.fn();
  button.addEventListener("click", pressed);
  const countsAfter = (ms: number) => {
    time += ms;
    pressed.mockClear();
    click(button);
    return pressed.mock.calls.length === 1;
  };
  const scroll = (place: HTMLElement, top: number) => {
    place.scrollTop = top;
    place.dispatchEvent(new Event("scroll"));
  };
  keepPlaces();

  scroll(text, 100);
  expect(countsAfter(0)).toBe(true);
  scroll(holder, 50);
  scroll(text, 150);
  expect([seeMs - 1, seeMs - 1, seeMs].map(countsAfter)).toEqual([false, false, true]);

  time += 10_000;
  scroll(holder, 50);
  scroll(text, 100);
  time += seeMs - 100;
  scroll(text, 150);
  expect(countsAfter(100)).toBe(true);

  time += 10_000;
  scroll(holder, 50);
  for (let top = 0; top < 3000; top += 100) {
    time += 100;
    scroll(text, top);
  }
  expect(countsAfter(0)).toBe(true);

  activation.value.isActive = false;
  scroll(holder, 50);
  expect([holder.scrollTop, text.scrollTop, countsAfter(0)]).toEqual([0, 2900, true]);
});
