import { posixPath } from "../posix-path";
import { fileNameAt } from "../url-path";
import { mimeToExtension } from "./mime-extension";
import { openableExtensions } from "./openable-extensions";

interface ExtensionChoice {
  /** In lower case and without a dot. */
  readonly extension: string;
  readonly source: "signature" | "content-type" | "source" | "fallback";
}

interface Download {
  /** The address that it comes from. */
  readonly src: string;
  readonly contentType?: string | null | undefined;
  readonly suggestedName?: string | undefined;
  readonly fallbackName?: string;
  readonly fallbackExtension?: string;
  /** What the first bytes of the content tell. */
  readonly detectedExtension?: string | undefined;
}

/** Extensions of one format, or of formats that servers often send as one type. */
const families = [
  ["jpg", "jpeg", "jfif", "pjpeg", "pjp"],
  ["tif", "tiff"],
  ["oga", "ogg", "opus"],
  ["weba", "webm"],
  ["xls", "csv"], // on Windows, once Excel is there
  ["zip", "docx", "xlsx", "pptx", "epub"],
  ["json", "jsonl", "geojson", "ipynb"],
  ["js", "mjs", "cjs"],
];
/** A log, a script or notes come as plain text. */
const plainText = "txt";

/** The name to save a download under: what it contains decides on the extension, then its type, then its address. */
export function chooseDownloadFileName(download: Download): string {
  const {
    src,
    contentType,
    suggestedName,
    fallbackName = "",
    fallbackExtension,
    detectedExtension,
  } = download;
  const { extension, source } = chooseExtension(src, contentType, fallbackExtension, detectedExtension);
  const name = sanitizeFileName(suggestedName || fileNameOf(src));
  if (!name) return `${sanitizeFileName(fallbackName) || "download"}.${extension}`;
  const own = extensionOf(name);
  if (!own) return `${name}.${extension}`;
  const isKnown = source === "signature" || source === "content-type";
  if (!isKnown || isSameFormat(own, extension)) return name;
  // Most pages that make a file don't say what it is. But nobody gets a program in this way.
  if (extension === "bin" && openableExtensions.has(own)) return name;
  return `${name.slice(0, -posixPath.extname(name).length)}.${extension}`;
}

export function chooseExtension(
  src: string,
  contentType: string | null | undefined,
  fallbackExtension = "",
  detectedExtension = "",
): ExtensionChoice {
  const detected = normalizeExtension(detectedExtension);
  if (detected) return { extension: detected, source: "signature" };
  const ofType = mimeToExtension(contentType ?? "");
  // "bin" stands for a type that says nothing about the content.
  if (ofType && ofType !== "bin") return { extension: ofType, source: "content-type" };
  const ofSource = extensionOf(fileNameOf(src));
  if (ofSource) return { extension: ofSource, source: "source" };
  if (ofType) return { extension: ofType, source: "content-type" };
  return { extension: normalizeExtension(fallbackExtension) || "bin", source: "fallback" };
}

/** The name to save a text under. */
export const textFileName = (extension = "") => `preview.${sanitizeFileName(extension) || "txt"}`;

/** What the names of files begin with that are saved together. */
export const batchFileName = (prefix = "") =>
  `${sanitizeFileName(prefix.replace(/^\+/, "")) || "node"}_preview`;

/** A name that every system takes, that leads into no other folder, and whose letters stand in the order in which one reads. */
function sanitizeFileName(name: string): string {
  // oxlint-disable-next-line no-control-regex
  return withinRoom(name.replaceAll(/[\0-\x1f\x7f<>:"/\\|?*\p{Bidi_Control}]/gu, "_").trim());
}

/** In bytes. Disks take 255, and a number and another extension may follow. */
const longestName = 230;
const longestExtension = 20;

/** The name with as much of its beginning as disks take. */
function withinRoom(name: string): string {
  const bytes = new TextEncoder().encode(name);
  if (bytes.length <= longestName) return name;
  const extension = posixPath.extname(name);
  const kept = extension.length <= longestExtension ? extension : "";
  // What is left of a letter that is cut in two stays out.
  const beginning = bytes.subarray(0, longestName - longestExtension);
  return new TextDecoder().decode(beginning, { stream: true }).trim() + kept;
}

/**
 * The name itself while it is free, else with a number: plot.png, plot-2.png, plot-3.png. Names that differ only in case
 * are one, as on most disks; those in use are given in lower case.
 */
export function dedupeFileName(used: ReadonlySet<string>, name: string): string {
  const dot = name.includes(".") ? name.lastIndexOf(".") : name.length;
  let free = name;
  for (let count = 2; used.has(free.toLowerCase()); count++) {
    free = `${name.slice(0, dot)}-${count}${name.slice(dot)}`;
  }
  return free;
}

/** Tells whether a name may keep its own extension, though its content has been given another one. */
const isSameFormat = (own: string, given: string) =>
  own === given ||
  given === plainText ||
  families.some((family) => family.includes(own) && family.includes(given));

const extensionOf = (name: string) => normalizeExtension(posixPath.extname(name));

const normalizeExtension = (extension: string) => extension.trim().replace(/^\.+/, "").toLowerCase();

function fileNameOf(address: string): string {
  // What follows is the content itself.
  return /^data:/i.test(address) ? "" : (fileNameAt(address) ?? "");
}
