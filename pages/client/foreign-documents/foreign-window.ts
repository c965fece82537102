import { poll } from "#/base/poll";
import { timeLimit } from "#/base/time-limit";
import { isDesktopApp } from "../desktop";
import { unhurried } from "../unhurried";
import { type ForeignContent, ForeignDocument, type ForeignFile } from "./foreign-document";
import { letReach, namesOf, reachableFrom, wantedOrigin, withWanted } from "./wanted-hosts";

interface WindowOptions {
  readonly onFile?: (file: ForeignFile) => void;
  /** What the button says that lets the document reach these hosts. */
  readonly offer?: (hosts: string) => string;
}

/** The window has no styles of ours. */
const offerLook = `position: fixed; right: 0; bottom: 16px; left: 0; width: fit-content; max-width: calc(100% - 32px);
  margin: auto; padding: 8px 16px; border: 1px solid #949db0; border-radius: 8px; background: Canvas; color: CanvasText;
  font: 13px system-ui; overflow-wrap: anywhere`;

/** Shows a document from outside in a window of its own, in which it is held as it is within a page. */
export async function openForeignWindow(
  title: string,
  { html, colorScheme }: Pick<ForeignContent, "html" | "colorScheme">,
  { onFile, offer }: WindowOptions = {},
): Promise<void> {
  const opened = open("about:blank");
  if (!opened) return;
  opened.opener = null; // the document could talk to the page by it
  opened.document.title = title;
  if (isDesktopApp) await waysAreClosed(opened);
  if (opened.closed) return;
  const { body } = opened.document;
  body.style.margin = "0";
  show(reachableFrom(html));

  function show(network: readonly string[]): void {
    let wanted: readonly string[] = [];
    const button = opened!.document.createElement("button");
    button.style.cssText = offerLook;
    unhurried(button);
    const foreign = new ForeignDocument(
      { html, colorScheme, network },
      {
        onMessage(message) {
          const origin = wantedOrigin(message);
          if (!offer || !origin) return;
          wanted = withWanted(wanted, origin);
          button.textContent = offer(namesOf(wanted));
          if (wanted.length > 0 && !button.isConnected) body.append(button);
        },
        onFile,
        onFlood: () => opened!.close(),
      },
      opened!,
    );
    button.addEventListener("click", () => {
      foreign.dispose();
      button.remove();
      show(letReach(html, wanted));
    });
    foreign.element.style.cssText = "display: block; width: 100%; height: 100vh; border: 0";
    body.append(foreign.element);
  }
}

/** The host takes from every window what could call anybody, and may come to a new one a moment later than we do. */
async function waysAreClosed(opened: Window): Promise<void> {
  const isOpen = async () => "RTCPeerConnection" in opened;
  const signal = timeLimit(5000);
  await poll(isOpen, { isLast: (open) => !open, pauseMs: 10, signal }).catch(() => {});
}
