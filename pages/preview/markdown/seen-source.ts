import type { Token, Tokens } from "marked";
import { sleep } from "#/base/sleep";
import { formulaElement } from "./formulas/formula-syntax";
import type { MarkdownBlock } from "./markdown-block";
import { MarkdownBlocks } from "./markdown-blocks";
import { markdownSyntax } from "./markdown-syntax";
import { cutElements, keepMentioned } from "./written-markup";

/** In formulas, these keep signs from being seen. */
const concealing = /(?<!\\)%|phantom|color|lap|smash|def/;
const mayHide = new RegExp(String.raw`<[a-z!?]|\]:|["')]\s*\)|${concealing.source}`, "i");

/** Words or an address. Other signs could end what stands before them, and begin a command. */
const plainValue = String.raw`(?:[\w %#.,:/-]*|[\w%#.,:/?=&~+@!*-]*)`;
const plainAttributes = String.raw`(?:\s+[\w-]+(?:="${plainValue}"|=[\w%#.-]+)?)*[ \t]*/?>`;
const hidingMarkup = new RegExp(
  String.raw`<(?:[!?]|(?:${[...cutElements].join("|")})\b|[a-z][a-z\d]*(?=[\s/])(?!${plainAttributes}))`,
  "i",
);
const plainDefinition = /^\s*\[[^\]\n]+\]:[ \t]*<?https?:[\w%#.,:/?=&~+@!*-]+>?(?:[ \t]+"[\w ,.:-]*")?\s*$/;

/** The page does its other work between such turns. */
const turnMs = 20;

/**
 * The source of a text, to copy. Parts that hold what the page doesn't show, such as comments, come as the words that one sees:
 * in a terminal each line that is pasted runs.
 */
export async function seenSource(source: string): Promise<string> {
  if (!mayHide.test(source)) return source;
  const reader = new MarkdownBlocks(markdownSyntax);
  let blocks = reader.update(source, false);
  while (reader.isBehind) {
    await sleep(0);
    blocks = reader.update(source, false);
  }
  let hasHidden = false;
  let seen = "";
  let begunAt = performance.now();
  for (const block of blocks) {
    if (performance.now() - begunAt > turnMs) {
      await sleep(0);
      begunAt = performance.now();
    }
    const isHidden = isHiding(block);
    hasHidden ||= isHidden;
    const text = reader.pictures.putBack(isHidden ? seenWords(block) : block.source, block);
    if (text.trim()) seen = block.continues ? seen + text : `${seen.trimEnd()}\n\n${text}`;
  }
  return hasHidden ? seen.trim() : source;
}

function isHiding({ tokens }: MarkdownBlock): boolean {
  let isFound = false;
  void markdownSyntax.walkTokens([...tokens], (token) => {
    isFound ||= hidesWords(token);
  });
  return isFound;
}

function hidesWords(token: Token): boolean {
  if (token.type.includes("formula")) return /\n\s*\S/.test(token.raw) && concealing.test(token.raw);
  if (token.type === "html") return hidingMarkup.test(token.raw);
  if (token.type === "def") return !plainDefinition.test(token.raw);
  return /^(?:link|image)$/.test(token.type) && !!(token as Tokens.Link).title?.includes("\n");
}

function seenWords({ tokens }: MarkdownBlock): string {
  const markup = keepMentioned(markdownSyntax.parser([...tokens]), false);
  const { body } = new DOMParser().parseFromString(markup, "text/html");
  for (const element of body.querySelectorAll([...cutElements].join())) element.remove();
  for (const lineEnd of body.querySelectorAll("br")) lineEnd.replaceWith("\n");
  for (const formula of body.querySelectorAll<HTMLElement>(formulaElement)) {
    const mark = formula.dataset["place"] === "displayed" ? "$$" : "$";
    formula.replaceWith(mark + formula.textContent.replaceAll(/\s*\n\s*/g, " ") + mark);
  }
  return body.textContent;
}
