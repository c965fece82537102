import { CachedLoader } from "#/base/cached-loader";
import { isRecord } from "#/base/is-record";
import type { Language } from "#/contracts/chat-data/fields";
import type { PromptExample } from "#/contracts/chat-data/prompt-example";
import { backendEndpoints } from "#/pages/client/endpoints";
import { unread } from "#/pages/client/records/unread";
import { fetchJson } from "#/pages/client/request";
import { RequestError } from "#/pages/client/request-error";

export const promptExampleLimit = 6;
const freshMs = 15 * 60_000;

/** What to begin with, in one of the languages. A guest gets the same, so nobody's name goes with the request. */
export const promptExamples = new CachedLoader(fetchPromptExamples, { freshMs: () => freshMs });

async function fetchPromptExamples(lang: Language): Promise<readonly PromptExample[]> {
  const query = new URLSearchParams({ lang, enabled: "true", limit: String(promptExampleLimit), skip: "0" });
  const url = `${backendEndpoints.chatDataServiceURL}/listPromptExamples?${query}`;
  const examples = await fetchJson(url, unread<readonly PromptExample[]>, {
    send: fetch,
    toError: ({ status }) => new RequestError(`Prompt examples failed with status ${status}`, status),
  });
  return examples.filter(isRecord).slice(0, promptExampleLimit);
}
