/**
 * Opens an address in a new tab without opener or referrer.
 */
export function openInNewTab(url: string): void {
  open(url, "_blank", "noopener,noreferrer");
}
