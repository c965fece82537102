/** Either may bring a text for the sender; the first that says something counts. */
const names = ["prompt", "initialPrompt"];

/** @public */
export function readPromptParam(query: URLSearchParams): string | undefined {
  return names.map((name) => query.get(name) ?? "").find((text) => text.trim());
}

/** Takes the text out of the same parameters, so that a reload doesn't bring it back. @public */
export function clearPromptParams(query: URLSearchParams): URLSearchParams {
  for (const name of names) query.delete(name);
  return query;
}
