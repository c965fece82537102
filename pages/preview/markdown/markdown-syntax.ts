import { Marked, type MarkedExtension, Tokenizer, type TokenizerExtension } from "marked";
import { footnoteSyntax } from "./footnote-syntax";
import { escape, formulaSyntax } from "./formulas/formula-syntax";

const specialName: TokenizerExtension = {
  name: "special name",
  level: "inline",
  // Python has names such as "__init__", which aren't to be read in bold.
  tokenizer(source) {
    const [name] = /^__[a-z][a-z\d_]*__(?!\w)/.exec(source) ?? [];
    return name ? { type: "text", raw: name, text: name } : undefined;
  },
};

/** Markdown as chats write it: single line breaks count, and there are formulas. */
const chatSyntax: MarkedExtension = {
  breaks: true,
  extensions: [
    ...formulaSyntax,
    ...footnoteSyntax,
    {
      name: "variable",
      level: "inline",
      // No formula ends with such a sign and goes on with a name: "$HOME/$USER".
      tokenizer(source) {
        const [text] = /^\$\{?[a-z_][^\s$]*[/:.,;=@%+&|-](?=\$[a-z_{(])/i.exec(source) ?? [];
        return text ? { type: "text", raw: text, text } : undefined;
      },
    },
    {
      name: "address in Chinese",
      level: "inline",
      // No space parts it from what follows: "见 https://a.test/，然后登录".
      tokenizer(source) {
        const [address] =
          /^(?:https?:\/\/|www\.)[^\s<、。〈-〟！-／：-＠［-｀｛-･“”‘’…—]{1,2000}/i.exec(source) ?? [];
        return address && !this.lexer.state.inLink ? this.lexer.tokenizer.url(address) : undefined;
      },
    },
  ],
  tokenizer: {
    // By the common rules a mark between a full stop and a letter doesn't end anything, so that in Chinese, which has no
    // spaces there, the asterisks would often stay.
    emStrong(source, _, before = "") {
      // A product has its factors between such marks: "2*3*4".
      if (/^\*(?:[\d.,]+|[a-z])\*[\da-z]/i.test(source) && /[\da-z)]/i.test(before)) return undefined;
      const [raw, text] = /^\*\*(?!\s)((?:\\.|`[^`]+`|[^*\\`])+?)(?<!\s)\*\*(?!\*)/.exec(source) ?? [];
      return raw && text ? { type: "strong", raw, text, tokens: this.lexer.inlineTokens(text) } : false;
    },
    // Each row gets as many cells as the head has, so a few thousand signs can stand for millions of them. Where rows leave
    // that much away, it is no table.
    table(source) {
      const [raw = "", head = ""] = this.rules.block.table.exec(source) ?? [];
      return head.split("|").length * raw.split("\n").length > 2 * raw.length ? undefined : false;
    },
    // A single wave is a range: "3~5 days".
    del(source) {
      return /^~(?!~)/.test(source) ? undefined : false;
    },
  },
  renderer: {
    // What names no element is text: "a List<Item>". So is what goes on in words: "if a<b and c>d".
    html: ({ text }) =>
      text.replaceAll(
        /<(?=\/?([a-z][\w-]*)((?:\s+[a-z]+)+\s*>)?)/gi,
        (bracket, name: string, words: string | undefined) =>
          isElementName(name) && (!words || loneAttributes.test(words)) ? bracket : "&lt;",
      ),
    blockquote({ tokens }) {
      const text = this.parser
        .parse(tokens)
        .replace(
          quoteKind,
          (_, kind: string) =>
            `<p><strong>${kind[0]!.toUpperCase()}${kind.slice(1).toLowerCase()}</strong><br>`,
        );
      return `<blockquote>\n${text}</blockquote>\n`;
    },
    // Numbers that were left out stay so: "2. … 4. …" may name what is right in another list.
    list({ ordered, start, items }) {
      if (!ordered) return false;
      let next = Number(start);
      const shown = items.map((item) => {
        const written = Number.parseInt(item.raw.trimStart(), 10);
        const isSkipping = written > next;
        next = Math.max(written, next) + 1;
        return this.listitem(item).replace("<li", isSkipping ? `<li value="${written}"` : "<li");
      });
      return `<ol start="${start}">\n${shown.join("")}</ol>\n`;
    },
    // Texts without spaces only look like the address of a link: "[1]: 《茶经》".
    def: ({ raw, href, ...token }) =>
      /^\s*(?:https?:|[./#]|[!-~]+$)/i.test(href) && !("isShown" in token)
        ? ""
        : `<p>${escape(raw.trim())}</p>`,
    code({ raw, text, lang = "" }) {
      const isOpen = !/(?:`{3}|~{3})\s*$/.test(raw) || !raw.includes("\n");
      return `<pre${isOpen ? " data-open" : ""} data-language="${escape(/^\S*/.exec(lang)![0])}">${escape(text)}</pre>`;
    },
  },
};

export const markdownSyntax = new Marked(chatSyntax, { extensions: [specialName] });

/** The same as files are written, where a line that ends goes on in the next one, and code stands in its marks. */
export const authorSyntax = new Marked(chatSyntax, { breaks: false });

/** The same, but markup within it is text: whoever has written it wants to see it. */
export const markdownWithoutMarkup = new Marked(chatSyntax, {
  tokenizer: {
    html: () => undefined,
    tag: () => undefined,
    def(source) {
      const token = Tokenizer.prototype.def.call(this, source);
      return token && Object.assign(token, { isShown: true });
    },
  },
  extensions: [
    specialName,
    {
      name: "written sign",
      level: "inline",
      start: (source) => /&#?\w+;/.exec(source)?.index,
      tokenizer(source) {
        const [raw] = /^&#?\w+;/.exec(source) ?? [];
        return raw ? { type: "text", raw, text: `&amp;${raw.slice(1)}` } : undefined;
      },
    },
  ],
});

/** The first line of a quote may say what it is: "> [!NOTE]". */
const quoteKind = /^<p>\[!(note|tip|important|warning|caution)\] *(?:<br>|\n|(?=<\/p>))/i;

/** Those that stand without a value. */
const loneAttributes =
  /^(?:\s+(?:open|reversed|checked|disabled|hidden|controls|autoplay|loop|muted|allowfullscreen))+\s*>$/i;

function isElementName(name: string): boolean {
  if (name.includes("-")) return false; // a browser takes "<your-key>" for an element that a page could define
  return /^(svg|math)$/i.test(name) || !(document.createElement(name) instanceof HTMLUnknownElement);
}
