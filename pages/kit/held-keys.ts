import type { Dispose } from "#/base/lifetime";

const held = new Set<string>();
/** With these one presses what has the keyboard. */
const pressing = new Set(["Enter", "NumpadEnter", "Space"]);

/** What does its work once for each press. A browser presses again and again while Enter is held. */
const pressed = "button, summary, a[href], [role^=menuitem]";

/** Knows from now on which keys are down, and lets none that is held press a button more than once. */
export function watchKeys(): Dispose {
  const press = (event: KeyboardEvent) => {
    held.add(event.code);
    const isPress = pressing.has(event.code) && (event.target as Element).closest?.(pressed);
    if (!event.repeat || !isPress) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  const release = ({ code, key }: KeyboardEvent) => {
    // A Mac doesn't tell of keys that are released while the command key is down.
    if (key === "Meta") held.clear();
    else held.delete(code);
  };
  const forget = () => held.clear();
  addEventListener("keydown", press, true);
  addEventListener("keyup", release, true);
  addEventListener("blur", forget);
  return () => {
    removeEventListener("keydown", press, true);
    removeEventListener("keyup", release, true);
    removeEventListener("blur", forget);
    held.clear();
  };
}

/**
 * Takes no key that is down already until it has been released: it was meant for what was there before. With
 * `freshOnly`, no key repeats either; with `pressingOnly`, people may go on with arrows that they hold.
 */
export function ignoreHeldKeys({ freshOnly = false, pressingOnly = false } = {}): Dispose {
  const ignored = new Set([...held].filter((code) => !pressingOnly || pressing.has(code)));
  const guard = (event: KeyboardEvent) => {
    if (!ignored.has(event.code) && !(freshOnly && event.repeat)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (event.type === "keyup") ignored.delete(event.code);
  };
  addEventListener("keydown", guard, true);
  addEventListener("keyup", guard, true);
  return () => {
    removeEventListener("keydown", guard, true);
    removeEventListener("keyup", guard, true);
  };
}
