import { attempt } from "./attempt";

interface MultiCallback<Args extends readonly unknown[]> {
  (...args: Args): void;
  /** Appends a function. */
  add(callback: (...args: Args) => void): MultiCallback<Args>;
}

/** One callable for many functions, called in turn. One that fails is logged and stops no other. */
export function createMultiCallback<Args extends readonly unknown[]>(
  ...callbacks: ((...args: Args) => void)[]
): MultiCallback<Args> {
  const all = [...callbacks];
  const callAll = (...args: Args) => {
    for (const callback of [...all]) attempt("[multi-callback] a function failed", () => callback(...args));
  };
  return Object.assign(callAll, {
    add(callback: (...args: Args) => void) {
      all.push(callback);
      return this as unknown as MultiCallback<Args>;
    },
  });
}
