import { isRecord } from "#/base/is-record";
import { fieldsOf, textOf } from "#/base/read-fields";
import { isXYPosition, type XYPosition } from "../geometry";

/** How a node or a comment looks, as the layout file keeps it. A comment's text stands nowhere else. */
export interface NodeUIData {
  readonly contentWidth?: number;
  readonly rfNode?: { readonly position: XYPosition };
  readonly title?: string;
  readonly content?: string;
  /** What each section remembers, by its type. */
  readonly sections?: Readonly<Record<string, unknown>>;
}

/** Takes what can be read of an entry, and leaves out the rest. */
export function readNodeUIData(stored: unknown): NodeUIData {
  const { contentWidth, rfNode, title, content, sections } = fieldsOf(stored);
  const { position } = fieldsOf(rfNode);
  return {
    contentWidth: typeof contentWidth === "number" ? contentWidth : undefined,
    rfNode: isXYPosition(position) ? { position: { x: position.x, y: position.y } } : undefined,
    title: textOf(title),
    content: textOf(content),
    sections: isRecord(sections) ? sections : undefined,
  };
}
