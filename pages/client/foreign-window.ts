import { poll } from "#/base/poll";
import { timeLimit } from "#/base/time-limit";
import { isDesktopApp } from "./desktop";
import { type ForeignContent, ForeignDocument, type ForeignFile } from "./foreign-document";

/** Shows a document from outside in a window of its own, in which it is held as it is within a page. */
export async function openForeignWindow(
  title: string,
  content: ForeignContent,
  onFile?: (file: ForeignFile) => void,
): Promise<void> {
  const opened = open("about:blank");
  if (!opened) return;
  opened.opener = null; // the document could talk to the page by it
  opened.document.title = title;
  if (isDesktopApp) await waysAreClosed(opened);
  if (opened.closed) return;
  const { element } = new ForeignDocument(
    content,
    { onMessage() {}, onFile, onFlood: () => opened.close() },
    opened,
  );
  element.style.cssText = "display: block; width: 100%; height: 100vh; border: 0";
  opened.document.body.style.margin = "0";
  opened.document.body.append(element);
}

/** The host takes from every window what could call anybody, and may come to a new one a moment later than we do. */
async function waysAreClosed(opened: Window): Promise<void> {
  const isOpen = async () => "RTCPeerConnection" in opened;
  const signal = timeLimit(5000);
  await poll(isOpen, { isLast: (open) => !open, pauseMs: 10, signal }).catch(() => {});
}
