/** Stands for what only a server outside the page could do. */
export async function notImplemented(..._ignored: unknown[]): Promise<never> {
  throw new Error("Method not implemented.");
}
