import { fileNameAt } from "#/base/url-path";

/** A picture with the prompt that made it. */
interface GalleryItem {
  readonly id: string;
  readonly prompt: string;
  readonly imageUrls: readonly string[];
}

/** How many items the gallery shows. @public */
export const galleryItemLimit = 40;
/** How many cards stand in for them while they load, beside the chat and on their own page. @public */
export const galleryPlaceholders = { sider: 8, page: 9 };

/** What the sender is filled with. */
export function promptExampleToSuggestion({ id, prompt, imageUrls }: GalleryItem) {
  const attachments = imageUrls.map((url) => ({ url, name: fileNameAt(url) ?? "file" }));
  return { key: id, text: prompt, attachments: attachments.length > 0 ? attachments : undefined };
}

/** A text that says something. @public */
export function nonEmptyText(value: unknown): string | undefined {
  return typeof value === "string" && value.trim() ? value : undefined;
}

/** @public */
export function finiteNumber(value: unknown): number | undefined {
  return Number.isFinite(value) ? (value as number) : undefined;
}
