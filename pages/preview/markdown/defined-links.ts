import type { Links, Marked } from "marked";
import { ChatLexer, fencedCode } from "./chat-lexer";

/** Code, which tells no addresses, or a line that tells one: "[tea]: https://a.test/". */
const codeOrDefinition = new RegExp(
  `(?<![^\\n]) {0,3}(?:${fencedCode}|\\[[^\\]\\n]+\\]:.*(?:\\n[ \\t]+\\S.*)?)`,
  "g",
);

/** Nobody reads a text with more of them, and the lexer goes through all at each paragraph. */
const most = 1000;
const longest = 50_000;

/** The addresses that a text tells apart from the links that lead there, often at its end. */
export function definedLinks(text: string, { defaults }: Marked): Links {
  if (!text.includes("]:")) return {};
  const lines = Array.from(text.matchAll(codeOrDefinition), ([line, fence]) => (fence ? "" : line));
  const definitions = lines.filter(Boolean).slice(0, most).join("\n\n");
  return new ChatLexer(defaults).lex(definitions.slice(0, longest)).links;
}
