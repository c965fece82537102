import { type ForeignContent, ForeignDocument } from "./foreign-document";

/** Shows a document from outside in a window of its own, in which it is held as it is within a page. */
export function openForeignWindow(title: string, content: ForeignContent): void {
  const opened = open("about:blank");
  if (!opened) return;
  opened.opener = null; // the document could talk to the page by it
  const { element } = new ForeignDocument(content, { onMessage() {}, onFlood: () => opened.close() }, opened);
  element.style.cssText = "display: block; width: 100%; height: 100vh; border: 0";
  opened.document.title = title;
  opened.document.body.style.margin = "0";
  opened.document.body.append(element);
}
