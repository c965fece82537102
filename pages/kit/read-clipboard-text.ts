/** Fails where a page may not read the clipboard. @public */
export async function readClipboardText(): Promise<string> {
  if (!("readText" in (navigator.clipboard ?? {}))) throw new Error("Clipboard read is unavailable");
  return navigator.clipboard.readText();
}
