import { withoutKeys } from "#/base/foreign-text/written-order";

/** Writes text to the clipboard. Where the system refuses that, copies it from a hidden text area. */
export async function copyText(written: string): Promise<void> {
  const text = withoutKeys(written); // it may be pasted into a terminal
  try {
    await navigator.clipboard.writeText(text);
    return;
  } catch {
    // No clipboard on this page, or a window without focus: the text area can still copy.
  }
  if (typeof document === "undefined") throw new Error("Clipboard is unavailable");
  const area = document.createElement("textarea");
  area.value = text;
  area.readOnly = true;
  area.style.cssText = "position: fixed; left: -9999px; top: 0; opacity: 0";
  document.body.append(area);
  try {
    area.focus();
    area.select();
    if (!document.execCommand("copy")) throw new Error("Fallback copy failed");
  } finally {
    area.remove();
  }
}

/** Fails where a page may not read the clipboard. */
export async function readClipboardText(): Promise<string> {
  if (!("readText" in (navigator.clipboard ?? {}))) throw new Error("Clipboard read is unavailable");
  return navigator.clipboard.readText();
}
