import type { Links, Marked } from "marked";
import { ChatLexer } from "./chat-lexer";

/** Code in its fences, which tells no addresses, or a line that tells one: "[tea]: https://a.test/". */
const definition = /^ {0,3}(?:(`{3,}|~{3,})[^]*?(?:\n {0,3}\1|(?![^]))|\[[^\]\n]+\]:.*(?:\n[ \t]+\S.*)?)/gm;

/** Nobody reads a text with more of them. */
const longest = 50_000;

/** The addresses that a text tells apart from the links that lead there, often at its end. */
export function definedLinks(text: string, { defaults }: Marked): Links {
  if (!text.includes("]:")) return {};
  const lines =
    text.match(definition)?.filter((match) => match.includes("]:") && !/^ *[`~]/.test(match)) ?? [];
  return new ChatLexer(defaults).lex(lines.join("\n\n").slice(0, longest)).links;
}
