import { LruMap } from "#/base/lru-map";
import { NullPrototypeObject } from "#/base/null-prototype-object";
import { tableReader } from "#/base/read-fields";
import { backendEndpoints } from "./endpoints";
import { readUserSummary, type UserSummary } from "./records/user";
import { fetchJson } from "./request";

type Summaries = Readonly<Record<string, UserSummary>>;

const cache = new LruMap<string, Promise<UserSummary | undefined>>(100);

/** What may be known of these users, by id. Those not yet known are asked for together; the unknown are left out. */
export async function fetchUserSummaries(userIds: readonly string[]): Promise<Summaries> {
  const answers = new Map(userIds.map((id) => [id, cache.get(id)]));
  const missing = [...answers.keys()].filter((id) => !answers.get(id));
  if (missing.length > 0) {
    const request = requestSummaries(missing);
    for (const id of missing) {
      const answer = request.then((summaries) => (Object.hasOwn(summaries, id) ? summaries[id] : undefined));
      answers.set(id, answer);
      cache.set(id, answer);
      // Whoever is not known is asked for again.
      void answer.then((summary) => {
        if (!summary && cache.get(id) === answer) cache.delete(id);
      });
    }
  }
  const known = new NullPrototypeObject<UserSummary>();
  for (const [id, answer] of answers) {
    const summary = await answer;
    if (summary) known[id] = summary;
  }
  return known;
}

async function requestSummaries(userIds: readonly string[]): Promise<Summaries> {
  const query = userIds.map((id) => `user_ids=${encodeURIComponent(id)}`).join("&");
  try {
    return await fetchJson(
      `${backendEndpoints.apiURL}/v1/users/summaries?${query}`,
      tableReader(readUserSummary),
    );
  } catch (error) {
    console.error("Failed to fetch user summaries:", error);
    return {};
  }
}
