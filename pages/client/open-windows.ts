import { generateUuid } from "#/base/uuid";

const prefix = "zavik-window:";

/** Names this page among all windows of the program, until it goes. */
export const windowId = generateUuid();

/** The browser takes the lock back from a page that has ended, however it did. */
void globalThis.navigator?.locks?.request(prefix + windowId, () => new Promise(() => {}));

/** The windows whose pages live, this one included. */
export async function openWindows(): Promise<ReadonlySet<string>> {
  const { held = [] } = (await globalThis.navigator?.locks?.query()) ?? {};
  const others = held.flatMap(({ name = "" }) => (name.startsWith(prefix) ? name.slice(prefix.length) : []));
  return new Set([windowId, ...others]);
}
