/*
 * Follows one store through handovers between holders, with fake timers because disposal waits for
 * a timeout.
 */
import { expect, test, vi } from "vitest";
import { SharedStores } from "./shared-stores";

test("a store lives while somebody holds it, and goes on when another takes over in the same moment", () => {
  vi.useFakeTimers();
  const stores = new SharedStores<{ dispose: () => void }>();
  const create = vi.fn(() => ({ dispose: vi.fn() }));
  const first = stores.acquire("ann", create);
  expect(stores.acquire("ann", create)).toBe(first);
  stores.release("ann");
  stores.release("ann");
  // Taken again before the timers run, so both pending timeouts find a holder and leave the store
  // alone.
  expect(stores.acquire("ann", create)).toBe(first);
  vi.runAllTimers();
  expect(first.dispose).not.toHaveBeenCalled();

  stores.release("ann", true);
  vi.runAllTimers();
  expect(stores.acquire("ann", create)).toBe(first); // it had something to finish

  // This release isn't busy, which lifts the earlier hold.
  stores.release("ann");
  vi.runAllTimers();
  expect(first.dispose).toHaveBeenCalledOnce();
  expect(stores.acquire("ann", create)).not.toBe(first);
});
