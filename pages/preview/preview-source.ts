import type { PreviewPlace } from "./preview-kind";

/** What a source is taken for that holds the content itself, in base64. */
const contentTypes = { image: "image/png", video: "video/mp4", audio: "audio/mpeg" } as const;

/** The address of a picture, film or sound that a payload names by an address, a path or its content. */
export function previewSource(
  source: string,
  kind: keyof typeof contentTypes,
  { resolveFile = (address) => address }: PreviewPlace,
): string {
  if (source.startsWith("/")) return resolveFile(`file://${source}`);
  if (source.startsWith("file://")) return resolveFile(source);
  if (/^(http|blob|data:)/.test(source)) return source;
  return `data:${contentTypes[kind]};base64,${source}`;
}
