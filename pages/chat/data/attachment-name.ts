/** The name of the file at an address: its last segment, or "file" where it has none. @public */
export function attachmentNameFromUrl(url: string): string {
  try {
    return decodeURIComponent(new URL(url).pathname.split("/").at(-1)!) || "file";
  } catch {
    return "file";
  }
}
