import { freshAddress } from "#/pages/client/fresh-address";
import type { PayloadPlace } from "./preview-kind";

/** What a source is taken for that holds the content itself, in base64. */
const contentTypes = { image: "image/png", video: "video/mp4", audio: "audio/mpeg" } as const;

/** Photographs and sounds begin so in base64. */
const contentLikePath = /^\/(9j)?\/[a-z\d+/]{60}/i;

/** The address of a picture, film or sound that a payload names by an address, a path or its content. */
export function previewSource(
  source: string,
  kind: keyof typeof contentTypes,
  { resolveFile = (address) => address, firstShown }: PayloadPlace,
): string {
  if (source.startsWith("/") && !contentLikePath.test(source))
    return freshAddress(resolveFile(`file://${source}`), firstShown);
  if (source.startsWith("file://")) return freshAddress(resolveFile(source), firstShown);
  if (/^(http|blob|data:)/.test(source)) return freshAddress(source, firstShown);
  return `data:${contentTypes[kind]};base64,${source}`;
}
