/** One of the page's storages; nothing outside a page, and where the user blocks them. */
export function pageStorage(name: "localStorage" | "sessionStorage"): Storage | undefined {
  try {
    return globalThis[name];
  } catch {
    return undefined;
  }
}
