/*
 * Turns files on disk into answers, whole or as one byte range. A caller with a path from a
 * request first passes it through `pathWithin`, whose undefined `answerFile` turns into a 404,
 * just like a file that isn't there. The content type comes from the file name's ending unless the
 * caller gives one.
 */
import { createReadStream } from "node:fs";
import { stat } from "node:fs/promises";
import { extname, join, sep } from "node:path";
import type { CloudRequest, CloudResponse } from "../service";
import { HttpError } from "./http-error";

const contentTypes: Record<string, string> = {
  css: "text/css",
  csv: "text/csv",
  gif: "image/gif",
  html: "text/html; charset=utf-8",
  jpeg: "image/jpeg",
  jpg: "image/jpeg",
  js: "text/javascript",
  json: "application/json",
  md: "text/markdown; charset=utf-8",
  mp3: "audio/mpeg",
  mp4: "video/mp4",
  ogg: "audio/ogg",
  pdf: "application/pdf",
  png: "image/png",
  svg: "image/svg+xml",
  txt: "text/plain; charset=utf-8",
  wasm: "application/wasm",
  wav: "audio/wav",
  webm: "video/webm",
  webp: "image/webp",
  woff2: "font/woff2",
  yml: "text/yaml",
};

export function contentTypeOf(fileName: string): string {
  // "Photo.JPG" is looked up as "jpg"; unknown or missing endings fall through to plain bytes.
  const type = contentTypes[extname(fileName).slice(1).toLowerCase()];
  return type ?? "application/octet-stream";
}

/** The file that a path names in a folder, or nothing when it leads elsewhere. */
export function pathWithin(folder: string, path: string): string | undefined {
  // `join` resolves any ".." first, so the comparison sees where the path really leads. The added
  // separator keeps a sibling such as "samples-old" from passing for "samples".
  const file = join(folder, decodeURIComponent(path));
  return file.startsWith(folder + sep) ? file : undefined;
}

/** Sends a file, or the part of it that the request asks for. */
export async function answerFile(
  path: string | undefined,
  { headers }: CloudRequest,
  contentType = contentTypeOf(path ?? ""),
): Promise<CloudResponse> {
  const size =
    path &&
    (await stat(path).then(
      (found) => found.isFile() && found.size,
      () => false,
    ));
  // Tested by type, because an empty file has size 0 and is still a file.
  if (!path || typeof size !== "number") throw new HttpError(404, "There is no such file", "NOT_FOUND");

  const common = { "content-type": contentType, "accept-ranges": "bytes" };
  // Several ranges or another unit don't match, and the whole file is sent.
  const range = /^bytes=(\d*)-(\d*)$/.exec(headers.range ?? "");
  if (!range) {
    return { headers: { ...common, "content-length": String(size) }, body: createReadStream(path) };
  }
  const [, first = "", last = ""] = range;
  // Without a first number the last one is a length: "bytes=-500" of 2000 bytes starts at 1500. A
  // length beyond the size starts at 0.
  const start = first ? Number(first) : Math.max(size - Number(last), 0);
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  // Also the way of each matching range on an empty file, where `end` is -1.
  if (start > end) return { status: 416, headers: { "content-range": `bytes */${size}` } };
  return {
    status: 206,
    headers: {
      ...common,
      "content-range": `bytes ${start}-${end}/${size}`,
      "content-length": String(end - start + 1),
    },
    body: createReadStream(path, { start, end }),
  };
}
