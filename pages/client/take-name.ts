import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";

/**
 * Takes a name that no window of the program holds, and answers what gives it back; nothing where another has it. A window
 * that ends gives back what it holds.
 */
export function takeName(name: string): Promise<Dispose | undefined> {
  const locks = globalThis.navigator?.locks;
  if (!locks) return Promise.resolve(noop); // outside a page there are no other windows
  return new Promise((answer, fail) => {
    const hold = (lock: Lock | null) => {
      if (lock) return new Promise<void>((release) => answer(release));
      answer(undefined);
      return undefined;
    };
    locks.request(name, { ifAvailable: true }, hold).catch(fail);
  });
}

/** Like `takeName`, but waits until no other window holds the name. */
export function awaitName(name: string, signal: AbortSignal): Promise<Dispose> {
  const locks = globalThis.navigator?.locks;
  if (!locks) return Promise.resolve(noop);
  return new Promise((answer, fail) => {
    locks.request(name, { signal }, () => new Promise<void>((release) => answer(release))).catch(fail);
  });
}

/** The names that windows hold now, this one included. */
export async function heldNames(): Promise<ReadonlySet<string>> {
  const { held = [] } = (await globalThis.navigator?.locks?.query()) ?? {};
  return new Set(held.map(({ name = "" }) => name));
}
