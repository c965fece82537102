import type { FrameNews, HeldContent } from "#/pages/client/foreign-documents/foreign-document";
import { MessageReader } from "./message-reader";

/** The text of `serve-content.ts`, with all that it uses. */
declare const contentScript: string;

/** In letters. Pages say how high they are and where a link leads; only a file that the user wants is longer. */
const longestUnasked = 10_000;

const tell = (news: FrameNews) => parent.postMessage(news, "*");
const messages = new MessageReader();
let frame: HTMLIFrameElement | undefined;
let shownAt = 0;
let isPage = false;
/** Leads to `share-keyboard.ts` in the content. */
let keyboard: MessagePort | undefined;

// Content from outside runs in a frame within this document, which holds it: a frame can lead itself to any address that
// the policy of the document around it allows, and this one allows none.
addEventListener("message", (event: MessageEvent) => {
  const [port] = event.ports;
  if (frame && event.source === frame.contentWindow) {
    // The first one comes from our own script, which runs before all others.
    if (!keyboard) return listenTo((keyboard = port!));
    // The page listens to this document alone: to read a message takes as long as whoever wrote it likes.
    const news = messages.read(event);
    if (news && !isUnasked(news)) tell(news);
  } else if (event.origin !== location.origin) return;
  else if (port) {
    if (navigator.userActivation.isActive) port.postMessage("used");
  } else if (frame) keyboard?.postMessage("take it");
  else show(event.data as HeldContent);
});

const isUnasked = (news: FrameNews) =>
  isPage && news.kind === "said" && news.text.length > longestUnasked && !navigator.userActivation.isActive;

function listenTo(port: MessagePort): void {
  port.onmessage = () => tell({ kind: "pressed" });
}

// A button that leads to another page would leave nothing but the browser's refusal. One that leaves at once may go.
document.addEventListener("securitypolicyviolation", ({ effectiveDirective, blockedURI }) => {
  const isClicked = navigator.userActivation.isActive && performance.now() - shownAt > 1000;
  if (!frame || effectiveDirective !== "frame-src" || !isClicked) return;
  const { srcdoc } = frame;
  frame.addEventListener("load", () => (frame!.srcdoc = srcdoc), { once: true });
  shownAt = performance.now();
  if (blockedURI.startsWith(location.origin)) return; // no other page lies beside this one
  tell({ kind: "said", text: JSON.stringify({ kind: "link", url: blockedURI }) });
});

function show({ html, network, media, colorScheme, ...content }: HeldContent): void {
  shownAt = performance.now();
  isPage = content.isPage;
  const allowed = ["'unsafe-inline'", "'unsafe-eval'", "data:", "blob:", ...network].join(" ");
  const shown = [allowed, ...media].join(" ");
  frame = document.createElement("iframe");
  frame.setAttribute("sandbox", "allow-scripts allow-forms");
  frame.srcdoc = `<!doctype html>
    <meta http-equiv="Content-Security-Policy" content="default-src ${allowed}; img-src ${shown}; media-src ${shown}" />
    <style>:where(html) { color-scheme: ${colorScheme}; }</style>
    <script>${contentScript}</script>${html}`;
  frame.addEventListener("load", () => tell({ kind: "loaded" }));
  document.body.append(frame);
}
