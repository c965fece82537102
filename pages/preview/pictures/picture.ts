import { fileNameAt } from "#/base/url-path";
import type { AttachmentRef } from "#/pages/client/records/part";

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

/** What each of some pictures is known by while others come and go. One picture may stand there twice. */
export function pictureKeys(pictures: readonly Picture[]): readonly string[] {
  const counts = new Map<string, number>();
  return pictures.map(({ url }) => {
    const count = (counts.get(url) ?? 0) + 1;
    counts.set(url, count);
    return count === 1 ? url : `${count} ${url}`;
  });
}

/** The name that the picture is shown under, if that is one for a file, or else one that its address tells. */
export function pictureFileName({ url, alt = "", attachment }: Picture): string {
  const shown = /\.(avif|bmp|gif|jpe?g|png|svg|webp)$/i.test(alt) ? alt : undefined;
  return attachment?.name?.trim() || shown || fileNameOf(attachment?.url ?? attachment?.path ?? url);
}

function fileNameOf(url: string): string {
  const [, type] = /^data:image\/([\w+.-]+)/.exec(url) ?? [];
  if (type) return `generated-image.${{ "svg+xml": "svg", jpeg: "jpg" }[type] ?? type}`;
  return (!url.startsWith("data:") && fileNameAt(url)) || "generated-image.png";
}

/** The picture as something to write about. */
export function toImageReference(picture: Picture): AttachmentRef {
  const { url, attachment } = picture;
  const place = attachment?.path ? { path: attachment.path } : { url: attachment?.url ?? url };
  return { ...place, name: pictureFileName(picture), display: "inline" };
}

export function pictureOf(attachment: AttachmentRef): Picture {
  const { url, path = "", name } = attachment;
  return { url: url ?? path, alt: name, attachment };
}
