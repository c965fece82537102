/*
 * Sends twenty beats to the watch, with a clock that moves apart from the fake timers, so that
 * beats can seem late.
 */
import { expect, test, vi } from "vitest";
import { watchMessages } from "./watch-messages";

test.each([
  ["whose messages hold the page up is noticed", { lateMs: 150, isHeard: true, isNoticed: true }],
  ["that only talks much is not", { lateMs: 0, isHeard: true, isNoticed: false }],
  ["that is silent while the page works is not", { lateMs: 150, isHeard: false, isNoticed: false }],
])("a frame %s", (_name, { lateMs, isHeard, isNoticed }) => {
  vi.useFakeTimers();
  let now = 0;
  vi.spyOn(performance, "now").mockImplementation(() => now);
  const source = {} as Window;
  const onFlood = vi.fn();
  const stop = watchMessages({ contentWindow: source } as HTMLIFrameElement, onFlood);
  for (let beat = 0; beat < 20; beat++) {
    if (isHeard) dispatchEvent(new MessageEvent("message", { source: source as never }));
    // A late beat takes 250 ms, 150 more than it should. Where messages are heard, the seventh
    // brings the loss to 1050, above the limit of 1000.
    now += 100 + lateMs;
    vi.advanceTimersByTime(100);
  }
  stop();
  expect(onFlood.mock.calls.length > 0).toBe(isNoticed);
});
