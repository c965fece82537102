/** Where each live subscription, bag and timer was begun, while a test looks for what is left behind. */
let living: Map<object, Error> | undefined;

/** Notes something that must be ended. Costs nothing outside a leak check. */
export function trackLifetime(what: string): (() => void) | undefined {
  if (!living) return undefined;
  const list = living;
  const token = {};
  list.set(token, new Error(`${what} was never ended`));
  return () => void list.delete(token);
}

/** Starts a leak check; the answer ends it and tells what was begun meanwhile and is still alive. */
export function startLeakCheck(): () => Error[] {
  const list = (living = new Map<object, Error>());
  return () => {
    if (living === list) living = undefined;
    return [...list.values()];
  };
}
