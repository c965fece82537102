import { noop } from "./noop";

/**
 * Makes a function that runs asynchronous steps one after another, in the order of its calls. A failure reaches the caller
 * of its step and stops no other.
 */
export function createTurns(): <T>(step: () => Promise<T>) => Promise<T> {
  let last: Promise<unknown> = Promise.resolve();
  return (step) => {
    const own = last.then(step);
    last = own.catch(noop);
    return own;
  };
}
