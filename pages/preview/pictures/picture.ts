import { fileNameAt } from "#/base/url-path";
import type { AttachmentRef } from "#/contracts/chat-data/part";

/** An image to look at, copy and save. */
export interface Picture {
  readonly url: string;
  readonly alt?: string | undefined;
  /** Its own size, so that its place is there before it. */
  readonly width?: number | undefined;
  readonly height?: number | undefined;
  /** What it was sent as. */
  readonly attachment?: AttachmentRef | undefined;
}

/** The name to save an image under. */
export function pictureFileName(url: string): string {
  const [, type] = /^data:image\/([\w+.-]+)/.exec(url) ?? [];
  if (type) return `generated-image.${{ "svg+xml": "svg", jpeg: "jpg" }[type] ?? type}`;
  return (!url.startsWith("data:") && fileNameAt(url)) || "generated-image.png";
}

/** The picture as something to write about. */
export function toImageReference({ url, attachment }: Picture): AttachmentRef {
  const name = attachment?.name?.trim() || pictureFileName(attachment?.url ?? attachment?.path ?? url);
  const place = attachment?.path ? { path: attachment.path } : { url: attachment?.url ?? url };
  return { ...place, name, display: "inline" };
}
