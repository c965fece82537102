import { CachedLoader } from "#/base/cached-loader";
import { listReader, needed, otherwise, type Read, recordReader, textOf } from "#/base/read-fields";
import type { Language } from "#/contracts/chat-data/fields";
import { backendEndpoints } from "#/pages/client/endpoints";
import { fetchJson } from "#/pages/client/request";
import { RequestError } from "#/pages/client/request-error";

/** A prompt to begin with, written by the service's own people. */
export type PromptExample = Read<typeof readPromptExample>;
const readPromptExample = recordReader({
  exampleId: needed(textOf),
  title: needed(textOf),
  description: otherwise(textOf, ""),
  coverUrl: otherwise(textOf, ""),
  imageUrls: otherwise(listReader(textOf), []),
  prompt: needed(textOf),
});

export const promptExampleLimit = 6;
const freshMs = 15 * 60_000;

/** What to begin with, in one of the languages. A guest gets the same, so nobody's name goes with the request. */
export const promptExamples = new CachedLoader(fetchPromptExamples, { freshMs: () => freshMs });

async function fetchPromptExamples(lang: Language): Promise<readonly PromptExample[]> {
  const query = new URLSearchParams({ lang, enabled: "true", limit: String(promptExampleLimit), skip: "0" });
  const url = `${backendEndpoints.chatDataServiceURL}/listPromptExamples?${query}`;
  const examples = await fetchJson(url, listReader(readPromptExample), {
    send: fetch,
    toError: ({ status }) => new RequestError(`Prompt examples failed with status ${status}`, status),
  });
  return examples.slice(0, promptExampleLimit);
}
