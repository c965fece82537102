/*
 * Runs the watch for a minute of fake time against a stubbed browser, whose answers and frames
 * come after the delays of each case, and checks whether the callback was ever called.
 */
import { expect, test, vi } from "vitest";
import { watchBrowser } from "./watch-browser";

const atOnce = () => 0;
const never = () => Infinity;
/** Answers the first question alone. */
const once = (count: number) => count && Infinity;
/**
 * With 15 and 1000, counts 0 to 13 give no delay and count 14 gives a second; then it starts over.
 */
const oneIn = (most: number, ms: number) => (count: number) => (count % most === most - 1 ? ms : 0);

// How long a browser takes to answer, and how long to show something new.
test.each([
  ["stops answering", once, atOnce, 1, true],
  ["has never answered", never, never, 1, false],
  ["is as late as the page itself", once, once, 4, false],
  ["shows nothing new", atOnce, once, 1, true],
  ["shows everything late", atOnce, () => 300, 1, true],
  ["shows nothing for a second every four seconds", atOnce, oneIn(15, 1000), 1, true],
  ["is slow", () => 150, () => 150, 1, false],
  ["takes a moment now and then", oneIn(100, 500), oneIn(100, 500), 1, false],
])("a browser that %s ends documents, or none", async (_name, answerMs, drawMs, lateness, isOver) => {
  vi.useFakeTimers();
  const clock = performance.now.bind(performance);
  // A lateness of 4 makes a beat of 200 ms look like 800, above the limit of 300, so no miss
  // counts.
  vi.spyOn(performance, "now").mockImplementation(() => clock() * lateness);
  const after = (pause: (count: number) => number) => {
    let count = 0;
    return (then: () => void) => {
      const ms = pause(count++);
      // A timer set to Infinity would fire almost at once, so a question without an answer gets no
      // timer.
      if (ms < Infinity) setTimeout(then, ms);
    };
  };
  const answer = after(answerMs);
  vi.stubGlobal("requestAnimationFrame", after(drawMs));
  vi.stubGlobal("document", { hidden: false });
  vi.stubGlobal("navigator", { permissions: { query: () => new Promise<void>(answer) } });
  const onOverrun = vi.fn<() => void>();
  const end = watchBrowser(onOverrun);
  // The async form lets promises settle between timers, without which no question would close
  // before the next beat.
  await vi.advanceTimersByTimeAsync(60_000);
  end();
  expect(onOverrun.mock.calls.length > 0).toBe(isOver);
});
