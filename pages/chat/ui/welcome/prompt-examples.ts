import { CachedLoader } from "#/base/cached-loader";
import { isRecord } from "#/base/is-record";
import type { Language } from "#/contracts/chat-data/fields";
import type { PromptExample } from "#/contracts/chat-data/prompt-example";
import { backendEndpoints } from "#/pages/client/endpoints";

export const promptExampleLimit = 6;
const freshMs = 15 * 60_000;

/** What to begin with, in one of the languages. A guest gets the same, so nobody's name goes with the request. */
export const promptExamples = new CachedLoader(fetchPromptExamples, { freshMs: () => freshMs });

async function fetchPromptExamples(lang: Language): Promise<readonly PromptExample[]> {
  const query = new URLSearchParams({ lang, enabled: "true", limit: String(promptExampleLimit), skip: "0" });
  const response = await fetch(`${backendEndpoints.chatDataServiceURL}/listPromptExamples?${query}`);
  if (!response.ok) throw new Error(`Prompt examples failed with status ${response.status}`);
  const examples = (await response.json()) as readonly PromptExample[];
  return examples.filter(isRecord).slice(0, promptExampleLimit);
}
