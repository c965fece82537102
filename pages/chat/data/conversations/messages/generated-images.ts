/*
 * Finds pictures in the results of image tools, which hold them in differing places, and brings
 * them into one form. Each place is tried in turn with the field that serves as its alternative
 * text, and each entry passes through the same check of address and size. Entries without a usable
 * address are dropped silently.
 */
import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import { readAddress } from "#/base/web-address";

type Fields = Readonly<Record<string, unknown>>;
type AltOf = (image: Fields) => unknown;

export interface GeneratedImage {
  readonly url: string;
  readonly alt: string;
  readonly width?: number;
  readonly height?: number;
}

/** Far more than anybody asks for at once. */
export const mostImages = 1000;

/** The images of a result, from the first place that holds any. */
export function extractImagePreviews(value: unknown, most = mostImages): readonly GeneratedImage[] {
  const result = fieldsOf(value);
  const toImages = (list: unknown, altOf: AltOf) =>
    listOf(list)
      .slice(0, most)
      .map(fieldsOf)
      .flatMap((image) => toImage(image, altOf(image)));
  const places = [
    () => toImages([result], (image) => image.revisedPrompt),
    () => toImages([result.image], (image) => image.file_name),
    () => toImages(result.images, (image) => image.revised_prompt),
    () => {
      // The prompt belongs to the item, so it is copied onto each of its images, over a prompt of
      // their own.
      const images = listOf(result.items)
        .map(fieldsOf)
        .flatMap((item) => listOf(item.images).map((image) => ({ ...fieldsOf(image), prompt: item.prompt })));
      return toImages(images, (image) => image.prompt);
    },
    () => toImages(result.data, (image) => image.revised_prompt),
  ];
  for (const read of places) {
    // A place counts only by its usable images: if `images` holds nothing but relative addresses,
    // `data` is still read.
    const images = read();
    if (images.length > 0) return images;
  }
  return [];
}

function toImage(image: Fields, alt: unknown): GeneratedImage[] {
  const url = normalizeImageUrl(image.url);
  if (url === undefined) return [];
  const { width, height } = image;
  return [
    { url, alt: textOf(alt) ?? "", ...(isSize(width) && { width }), ...(isSize(height) && { height }) },
  ];
}

/** An address that an image may be shown from: a web address, or the image itself as a data address. */
function normalizeImageUrl(value: unknown): string | undefined {
  // Data addresses are kept as they are; other strings have to parse as web addresses.
  if (typeof value !== "string" || value.startsWith("data:image/")) return textOf(value);
  const url = readAddress(value);
  return url?.protocol === "http:" || url?.protocol === "https:" ? url.href : undefined;
}

function isSize(value: unknown): value is number {
  return typeof value === "number" && Number.isFinite(value) && value > 0;
}
