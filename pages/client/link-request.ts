/** What a link to the chat may ask for. The user sees both before anything is sent. */
interface LinkRequest {
  /** A text for the sender. */
  readonly prompt?: string | undefined;
  /** A package whose tools the conversation is to use. */
  readonly tool?: string | undefined;
}

/** Either may bring the text; the first that says something counts. */
const promptNames = ["prompt", "initialPrompt"];
const packageName = /^(@[a-z\d~-][\w.~-]*\/)?[a-z\d~-][\w.~-]*$/i;

/** Takes out of an address what it asks for, so that a reload doesn't ask again. Answers nothing when it asks nothing. */
export function takeLinkRequest(query: URLSearchParams): LinkRequest | undefined {
  const prompt = promptNames.map((name) => query.get(name)).find((text) => text?.trim()) ?? undefined;
  const tool = query.get("tool");
  if (prompt === undefined && !tool) return undefined;
  if (prompt !== undefined) for (const name of promptNames) query.delete(name);
  query.delete("tool");
  return { prompt, tool: tool && packageName.test(tool) ? tool : undefined };
}
