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

/** Whenever a part of the text names an address, all of it comes into the markup, which may take so many letters. */
const longestInPart = 2_000_000;
/** No part has room for more names. */
const mostNamed = 4000;

/** The addresses that a text tells apart from the links that lead there, often at its end. */
export function definedLinks(text: string, { defaults }: Marked): Links {
  if (!text.includes("]:")) return {};
  const definitions: string[] = [];
  for (const [line, fence] of text.matchAll(codeOrDefinition)) {
    if (!fence) definitions.push(line);
    if (definitions.length === most) break; // a text can hold millions
  }
  const { links } = new ChatLexer(defaults).lex(definitions.join("\n\n").slice(0, longest));
  const timesNamed = text.split("[", mostNamed).length;
  for (const [name, { href, title }] of Object.entries(links)) {
    const length = href.length + (title?.length ?? 0);
    if (length * timesNamed > longestInPart) links[name] = { href: "", title: undefined };
  }
  return links;
}
