import { expect, test, vi } from "vitest";
import { watchBrowser } from "./watch-browser";

test.each([
  ["stops answering", 1, Infinity, 250, true],
  ["has never answered", 0, Infinity, 250, false],
  ["is as late as the page itself", 1, 1, 1000, false],
  ["shows nothing new", Infinity, 1, 250, true],
])("a browser that %s ends documents, or none", async (_name, answers, drawings, pauseMs, isOver) => {
  vi.useFakeTimers();
  let now = 0;
  vi.spyOn(performance, "now").mockImplementation(() => now);
  let asked = 0;
  const query = () => (asked++ < answers ? Promise.resolve() : new Promise(() => {}));
  let drawn = 0;
  vi.stubGlobal("requestAnimationFrame", (draw: () => void) => void (drawn++ < drawings && draw()));
  vi.stubGlobal("document", { hidden: false });
  vi.stubGlobal("navigator", { permissions: { query } });
  const onOverrun = vi.fn<() => void>();
  const end = watchBrowser(onOverrun);
  for (; now < 30_000; now += pauseMs) await vi.advanceTimersByTimeAsync(250);
  end();
  expect(onOverrun.mock.calls.length > 0).toBe(isOver);
});
