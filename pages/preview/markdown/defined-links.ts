import type { Links, Marked } from "marked";
import { ChatLexer, fencedCode } from "./chat-lexer";

/** Code, which tells no addresses, or a line that tells one: "[tea]: https://a.test/". */
const codeOrDefinition = new RegExp(`^ {0,3}(?:${fencedCode}|\\[[^\\]\\n]+\\]:.*(?:\\n[ \\t]+\\S.*)?)`, "gm");

/** Nobody reads a text with more of them. */
const longest = 50_000;

/** The addresses that a text tells apart from the links that lead there, often at its end. */
export function definedLinks(text: string, { defaults }: Marked): Links {
  if (!text.includes("]:")) return {};
  const lines = Array.from(text.matchAll(codeOrDefinition), ([line, fence]) => (fence ? "" : line));
  return new ChatLexer(defaults).lex(lines.join("\n\n").slice(0, longest)).links;
}
