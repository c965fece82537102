import type { TokenizerAndRendererExtension, TokenizerThis } from "marked";
import { escape } from "./formulas/formula-syntax";

/** Where a note begins: "[^1]: Tea is …". */
const noteStart = /^ {0,3}\[\^([^\]\s]{1,40})\]:[ \t]*/;

/** Under this name the text knows its notes, beside the addresses that it tells. */
const keyOf = (name: string) => `^${name.toLowerCase()}`;

/** Notes to a text, and the small numbers in it that name them. */
export const footnoteSyntax: readonly TokenizerAndRendererExtension[] = [
  {
    name: "note",
    level: "block",
    start(source) {
      if (!this.lexer.state.top) return undefined; // elsewhere lines are read one by one
      const end = source.indexOf("\n\n"); // the paragraph ends there anyway
      const index = source.slice(0, end < 0 ? undefined : end).search(/\n {0,3}\[\^[^\]\s]+\]:/);
      return index < 0 ? undefined : index;
    },
    tokenizer(source) {
      const [begin, name] = noteStart.exec(source) ?? [];
      if (!begin || !name) return undefined;
      this.lexer.tokens.links[keyOf(name)] ??= { href: "", title: undefined };
      const [text] = /^.*(?:\n(?!\s*(?:\n|$)| {0,3}\[[^\]\n]+\]:).+)*/.exec(source.slice(begin.length))!;
      return { type: "note", raw: begin + text, name, tokens: this.lexer.inline(text) };
    },
    renderer({ name, tokens = [] }) {
      return `<p><sup>${escape(name as string)}</sup> ${this.parser.parseInline(tokens)}</p>`;
    },
  },
  {
    name: "note mark",
    level: "inline",
    // Words end at a bracket anyway: to look for the next one from each would take long where there are thousands.
    tokenizer(source) {
      const [raw, name] = /^\[\^([^\]\s]{1,40})\](?!\()/.exec(source) ?? [];
      return raw && name && isNote(this, name) ? { type: "note mark", raw, name } : undefined;
    },
    renderer: ({ name }) => `<sup>${escape(name as string)}</sup>`,
  },
];

/** Whoever speaks of patterns writes such signs too: "[^abc]" names no note, unless there is one. */
function isNote({ lexer }: TokenizerThis, name: string): boolean {
  return /^\d+$/.test(name) || Object.hasOwn(lexer.tokens.links, keyOf(name));
}
