import { posixPath } from "#/base/posix-path";
import { readAddress } from "#/base/web-address";
import { isWithinDomain } from "#/contracts/own-services";
import { deployment } from "#/pages/client/deployment";
import type { AttachmentRef } from "#/pages/client/records/part";

// Attachments, and media within a text, are given by an address or a local path alone.

export type MediaKind = "image" | "video" | "audio" | "html" | "file";

const extensions: ReadonlyMap<string, MediaKind> = tableOf({
  image: "jpg jpeg png gif webp",
  video: "mp4 mkv webm",
  audio: "mp3 wav ogg",
  html: "html",
});

/** What services are asked for by name, in the query of an address. */
const formats: ReadonlyMap<string, MediaKind> = new Map([
  ...extensions,
  ...tableOf({ image: "avif heic", video: "mov avi", audio: "aac flac" }),
]);

function tableOf(names: Partial<Record<MediaKind, string>>): ReadonlyMap<string, MediaKind> {
  return new Map(
    Object.entries(names).flatMap(([kind, list]) => list.split(" ").map((name) => [name, kind as MediaKind])),
  );
}

/** A file that was sent may tell more of itself than its address does. */
export function attachmentKind(attachment: AttachmentRef): MediaKind {
  if (isImageAttachment(attachment)) return "image";
  const [, told] = /^(video|audio)\//.exec(attachment.type ?? "") ?? [];
  return (told as "video" | "audio" | undefined) ?? detectMediaKind(attachment.url ?? attachment.path ?? "");
}

export function detectMediaKind(address: string): MediaKind {
  const extension = posixPath.extname(pathOf(address)).slice(1).toLowerCase();
  return extensions.get(extension) ?? (isUrl(address) ? kindOfUrl(address) : undefined) ?? "file";
}

function kindOfUrl(address: string): MediaKind | undefined {
  const url = readAddress(address);
  if (!url) return undefined;
  const { searchParams, hostname, pathname } = url;
  const format = ["fm", "format", "f"].map((name) => searchParams.get(name)).find(Boolean);
  const named = format && formats.get(format.toLowerCase());
  if (named) return named;
  const { images = [], videos = [] } = deployment().mediaHosts ?? {};
  const isOn = (domain: string) => isWithinDomain(hostname, domain);
  if (images.some(isOn)) return "image";
  return videos.some(isOn) && /video|\.mp4|sample/i.test(pathname) ? "video" : undefined;
}

/** Begins as the addresses do that can be fetched as they are. */
function isUrl(text: string): boolean {
  return /^(file|https?):\/\//.test(text);
}

/** The path of an address, or the text itself without what follows a "?" or "#", with "/" between its segments. */
function pathOf(address: string): string {
  const text = address.trim();
  const url = isUrl(text) ? readAddress(text) : undefined;
  return url?.pathname ?? text.split(/[?#]/, 1)[0]!.replaceAll("\\", "/");
}

export function isImageAttachment({ name, type, url, path, display }: AttachmentRef): boolean {
  const imageName = /\.(avif|bmp|gif|jpeg|jpg|jfif|png|svg|webp)([?#]|$)/i;
  return (
    display === "inline" ||
    Boolean(type?.startsWith("image/")) ||
    [name, url, path].some((text) => text && imageName.test(text))
  );
}
