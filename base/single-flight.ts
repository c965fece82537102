/**
 * Wraps an asynchronous function so that calls with the same key share one run while it lasts. The key is the first
 * argument unless `keyOf` names another, so a function without arguments runs once at a time.
 */
export function singleFlight<Args extends readonly unknown[], T>(
  run: (...args: Args) => Promise<T>,
  keyOf: (...args: Args) => unknown = (...args) => args[0],
): (...args: Args) => Promise<T> {
  const running = new Map<unknown, Promise<T>>();
  return (...args) => {
    const key = keyOf(...args);
    const shared = running.get(key);
    if (shared) return shared;
    const own = run(...args).finally(() => running.delete(key));
    running.set(key, own);
    return own;
  };
}
