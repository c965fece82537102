import { sleep } from "#/base/sleep";
import { checkLength, mostTokens, TooLongError } from "./yaml-text";

/** What a file has of these at least: indentation, names, colons and dashes count like words. */
const tokens = { field: 5, entry: 2, value: 5 };

/** How much a file says with this data in it, in words and signs. Whoever needs to know of more than `most` alone is told sooner. */
export function tokensIn(data: unknown, most = Infinity): number {
  let count = 0;
  const rest = [data];
  while (rest.length > 0 && count <= most) {
    const next = rest.pop();
    const inner = typeof next === "object" && next !== null ? Object.values(next) : [];
    count +=
      inner.length === 0 ? tokens.value : inner.length * tokens[Array.isArray(next) ? "entry" : "field"];
    for (const value of inner) rest.push(value);
  }
  return count;
}

/** Fails where a file couldn't be read any more with this data in it, too. */
export async function checkRoom(text: string, data: unknown): Promise<void> {
  const room = mostTokens - tokensIn(data, mostTokens);
  if (room < 0) throw new TooLongError();
  for (const _ of checkLength(text, room)) await sleep(0);
}
