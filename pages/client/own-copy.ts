import { persistedCell } from "#/base/persisted-cell";
import { sha1Hex } from "#/base/sha1-hex";

/** By this is known again what was copied here last, in any window. Any page may have filled the clipboard since. */
const lastCopy$ = persistedCell<string>({
  key: "zavik-last-copy",
  read: (text) => text ?? "",
  write: (digest) => digest,
});

const digestOf = (copied: unknown) => sha1Hex(JSON.stringify(copied ?? null));

/** Takes what was copied as the clipboard will be read. */
export async function rememberCopy(copied: unknown): Promise<void> {
  lastCopy$.set(await digestOf(copied));
}

export async function isOwnCopy(copied: unknown): Promise<boolean> {
  return (await digestOf(copied)) === lastCopy$.readStored();
}
