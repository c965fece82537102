/*
 * Runs one store through a failed question, a repeated one, an aged answer and a return to the
 * page, all on fake time. `fetchApps` stands in for the service and by default knows only the
 * first provider asked about, so the order of the names in `read` decides which one counts as
 * connected.
 */
import { expect, test, vi } from "vitest";
import { createEvent, sendEvent } from "#/base/callable-event";
import { noop } from "#/base/noop";
import { ConnectorStore } from "./connector-store";

test("connections are asked for together, and anew when they are old or the question failed", async () => {
  vi.useFakeTimers();
  vi.spyOn(console, "error").mockReturnValue();
  const fetchApps = vi.fn(
    async (providers: readonly string[]) => ({ [providers[0]!]: {} }) as object | undefined,
  );
  const back = createEvent();
  const never = () => noop;
  const signals = {
    onReturn: (listener: () => void) => back.on(listener),
    onHide: never,
    onLeave: never,
    isActive: () => true,
  };
  const store = new ConnectorStore(fetchApps as never, signals);
  // Plain objects inherit a `constructor`: looked up without an own-property check, this name
  // would count as connected.
  const read = () => ["mail", "calendar", "constructor"].map((name) => store.getConnection$(name).peek());
  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

  fetchApps.mockRejectedValueOnce(new Error("offline"));
  expect(read()).toEqual([undefined, undefined, undefined]);
  await pass(1000);
  read();
  await pass(1000);
  expect(read()).toEqual([true, false, false]);
  expect(fetchApps.mock.calls).toEqual([
    [["mail", "calendar", "constructor"]],
    [["mail", "calendar", "constructor"]],
  ]);

  await pass(60_001);
  fetchApps.mockImplementationOnce(async () => {
    // The user connects it while the service still answers that it isn't.
    await new Promise((resolve) => setTimeout(resolve, 10));
    // Ten milliseconds after the question: within the same millisecond the store would take the
    // answer as the newer one.
    store.setConnection("calendar", true);
    return {};
  });
  read();
  await pass(2000);
  expect(read()).toEqual([false, true, false]);

  // The user comes back from the browser, where mail has been connected.
  sendEvent(back, undefined);
  await pass(1000);
  expect(read()).toEqual([true, true, false]);
  expect(fetchApps).toHaveBeenLastCalledWith(["mail", "constructor"]);
  store.dispose();
});
