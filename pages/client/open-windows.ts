import { generateUuid } from "#/base/uuid";
import { heldNames } from "./take-name";

const prefix = "zavik-window:";

/** Names this page among all windows of the program, until it goes. */
export const windowId = generateUuid();

/** The browser takes the lock back from a page that has ended, however it did. */
void globalThis.navigator?.locks?.request(prefix + windowId, () => new Promise(() => {}));

/** The windows whose pages live, this one included. */
export async function openWindows(): Promise<ReadonlySet<string>> {
  const names = [...(await heldNames())].filter((name) => name.startsWith(prefix));
  return new Set([windowId, ...names.map((name) => name.slice(prefix.length))]);
}
