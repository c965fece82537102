import { sleep } from "#/base/sleep";
import { checkLength, mostTokens, TooLongError } from "./yaml-text";

/** What a file has of these at least: indentation, names, colons and dashes count like words. */
const tokens = { field: 5, entry: 2, value: 5 };

/** Fails where a file couldn't be read any more with this data in it, too. */
export async function checkRoom(text: string, data: unknown): Promise<void> {
  let room = mostTokens;
  const rest = [data];
  while (rest.length > 0) {
    const next = rest.pop();
    const inner = typeof next === "object" && next !== null ? Object.values(next) : [];
    room -=
      inner.length === 0 ? tokens.value : inner.length * tokens[Array.isArray(next) ? "entry" : "field"];
    if (room < 0) throw new TooLongError();
    for (const value of inner) rest.push(value);
  }
  for (const _ of checkLength(text, room)) await sleep(0);
}
