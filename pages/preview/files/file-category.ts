/*
 * Sorts files into categories by the extension of their name, and holds the icon of each category.
 * The extensions in the table are turned around once, when the module loads, into a map from
 * extension to category. fileCategoryOf asks the address first and that map last.
 */
import { isWebAddress } from "#/base/web-address";
import { deployment } from "#/pages/client/deployment";

/** Kinds of files that users tell apart, each with its icon. */
export const fileCategories = {
  FOLDER: { icon: "i-hugeicons:folder-01", extensions: "" },
  PDF: { icon: "i-hugeicons:pdf-01", extensions: "pdf" },
  MARKDOWN: { icon: "i-hugeicons:file-02", extensions: "md markdown" },
  TEXT: { icon: "i-hugeicons:file-02", extensions: "txt json xml" },
  CODE: { icon: "i-hugeicons:source-code", extensions: "js ts jsx tsx css scss html py java cpp c" },
  WORD: { icon: "i-hugeicons:doc-01", extensions: "doc docx" },
  EXCEL: { icon: "i-hugeicons:xls-01", extensions: "xls xlsx csv" },
  PPT: { icon: "i-hugeicons:ppt-01", extensions: "ppt pptx" },
  ZIP: { icon: "i-hugeicons:zip-01", extensions: "zip rar 7z tar gz" },
  EPUB: { icon: "i-hugeicons:book-open-01", extensions: "epub" },
  VIDEO: { icon: "i-hugeicons:video-01", extensions: "mp4 avi mov wmv flv mkv" },
  UNKNOWN: { icon: "i-hugeicons:file-02", extensions: "" },
} as const;

export type FileCategory = keyof typeof fileCategories;

/**
 * Splitting an empty list gives one empty extension, so the map has an entry for "" too. The
 * lookup below never reaches it, as an empty extension returns earlier.
 */
const categoryByExtension = new Map(
  Object.entries(fileCategories).flatMap(([category, { extensions }]) =>
    extensions.split(" ").map((extension) => [extension, category as FileCategory] as const),
  ),
);

/** The category that a file's name tells. A name without an extension is a folder's, except on the web. */
export function fileCategoryOf(name: string, address?: string): FileCategory {
  const url = isWebAddress(address) ? new URL(address) : undefined;
  const { papers = [] } = deployment().mediaHosts ?? {};
  // Comes before the name, because a paper called "2601.01234" would seem to have the extension
  // "01234".
  if (url?.pathname.startsWith("/pdf/") && papers.includes(url.hostname)) return "PDF";
  const dot = name.lastIndexOf(".");
  const extension = name.slice(dot + 1).toLowerCase();
  // Without a dot, slice(0) returns the whole name, so a folder called "pdf" would pass for a PDF
  // if dot weren't checked.
  if (dot < 0 || !extension) return url ? "UNKNOWN" : "FOLDER";
  return categoryByExtension.get(extension) ?? "UNKNOWN";
}
