import { Lexer } from "yaml";
import { nestsDeeper } from "#/base/json";
import { sleep } from "#/base/sleep";
import { checkLength, mostTokens, TooLongError } from "./yaml-text";

/** What a file has of these at least: indentation, names, colons and dashes count like words. */
const tokens = { field: 5, entry: 2, value: 5 };

/** How much data says in a file, in words and signs. Stops to count beyond `most`. */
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

/** Far deeper than anybody builds. A workflow that holds a thousand lists within each other can't be read again. */
const mostLevels = 100;

export function nestsTooDeep(data: unknown): boolean {
  return nestsDeeper(data, mostLevels);
}

/** Fails where a file couldn't be read any more with this data in it, too. */
export async function checkRoom(text: string, data: unknown): Promise<void> {
  const room = mostTokens - tokensIn(data, mostTokens);
  if (room < 0) throw new TooLongError();
  for (const _ of checkLength(text, room)) await sleep(0);
}

/** How much can still be added to a file, in words and signs. */
export function roomIn(text: string): number {
  let room = mostTokens;
  for (const _ of new Lexer().lex(text)) if (--room <= 0) break;
  return room;
}
