import { sleep } from "#/base/sleep";
import { rememberCopy } from "#/pages/client/own-copy";
import {
  fromClipboard,
  toClipboardHtml,
  toClipboardText,
} from "#/pages/designer/core/clipboard/copied-nodes";
import { copySelectedNodes } from "#/pages/designer/core/clipboard/copy-nodes";
import { newDependencies, pasteNodes } from "#/pages/designer/core/clipboard/paste-nodes";
import { asPasted } from "#/pages/designer/core/clipboard/pasted-nodes";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { XYPosition } from "#/pages/designer/core/geometry";
import { copyText } from "#/pages/kit/clipboard-text";

/** In letters. Each node brings its script along, though hundreds may share a long one. */
const mostScripts = 5_000_000;

/** Puts what is selected on the clipboard, and answers how many nodes that are. */
export async function copyToClipboard(designer: DesignerStore): Promise<number> {
  const copied = copySelectedNodes(designer);
  if (!copied) return 0;
  const scripts = copied.nodes.reduce((sum, { scriptletSource = "" }) => sum + scriptletSource.length, 0);
  if (scripts > mostScripts) throw new Error("The scripts are too long for the clipboard");
  const remembering = rememberCopy(fromClipboard("", toClipboardText(copied)));
  try {
    const html = new Blob([toClipboardHtml(copied)], { type: "text/html" });
    await navigator.clipboard.write([new ClipboardItem({ "text/html": html })]);
  } catch (error) {
    console.warn("[designer] the clipboard takes only plain text", error);
    await copyText(toClipboardText(copied));
  }
  await remembering;
  return copied.nodes.length;
}

export interface ClipboardTexts {
  readonly html: string;
  readonly text: string;
}

/** The types don't know yet that one can ask for markup as it was written. */
interface WholeClipboard {
  read(formats: { readonly unsanitized: readonly string[] }): Promise<ClipboardItems>;
}

/** Reads the clipboard for a menu; a key brings what it holds with its event. */
export async function readClipboard(): Promise<ClipboardTexts> {
  // Browsers may clean away an element that shows nothing, and nodes are in one.
  const [item] = await (navigator.clipboard as WholeClipboard).read({ unsanitized: ["text/html"] });
  const read = async (type: string) => (item?.types.includes(type) ? (await item.getType(type)).text() : "");
  return { html: await read("text/html"), text: await read("text/plain") };
}

/**
 * Adds the nodes that the clipboard holds. `agree` is asked when that lets the project use more packages. Does nothing
 * when there are none, or where nobody may change the flow, and fails where that could never be opened again.
 */
export async function pasteFromClipboard(
  designer: DesignerStore,
  { html, text }: ClipboardTexts,
  point: XYPosition,
  agree: (packageNames: readonly string[]) => Promise<boolean>,
): Promise<void> {
  const copied = fromClipboard(html, text);
  if (!copied || !designer.editable) return;
  designer.flow.manifest.checkRoom(copied.nodes); // of which some would come, since they come by and by
  const packages = Object.keys(newDependencies(designer, copied));
  const pasted = await asPasted(copied);
  await sleep(0); // to read a clipboard full of data takes as long as to write it into the flow
  if (packages.length === 0 || (await agree(packages))) await pasteNodes(designer, pasted, point);
}
