/*
 * Runs real highlighter markup through the cutter and checks that the pieces together still hold
 * the whole code, while the elements in one piece stay few.
 */
import { expect, test } from "vitest";
import { colouredPieces } from "./coloured-pieces";
import { highlight } from "./highlighter";

/**
 * Enough to get the code back, as the samples hold no character that the highlighter would escape.
 */
const textOf = (markup: string) => markup.replaceAll(/<[^>]*>/g, "");

test("long code is laid out in pieces, in which colours go on, and a line of nothing but numbers has none", () => {
  const numbers = "1, ".repeat(5000);
  const code = `const a = 1;\n/*${"\n * note".repeat(150)}\n */\n${"let b = 2;\n".repeat(1000)}[${numbers}]\nlet c;`;
  const pieces = colouredPieces(highlight(code, "js")!);
  expect(pieces.map(({ markup }) => textOf(markup)).join("")).toBe(code);
  expect(pieces.reduce((sum, { lines }) => sum + lines, 0)).toBe(code.split("\n").length);
  // The first piece ends after 100 lines, in the middle of the comment, so the second must open
  // the comment's element again.
  expect(pieces[1]!.markup).toMatch(/^<span class="hljs-comment"> \* note\n/);
  const colours = pieces.map(({ markup }) => markup.match(/<span/g)?.length ?? 0);
  expect(Math.max(...colours)).toBeLessThan(600);
  // 5000 numbers are beyond the 2000 colours a piece may have, so its tags are dropped and the
  // numbers stand there unbroken.
  expect(pieces.find(({ markup }) => markup.includes(numbers))).toBeDefined();
  for (const { markup } of pieces) {
    // A piece without tags gives undefined on both sides.
    expect(markup.match(/<span/g)?.length).toBe(markup.match(/<\/span/g)?.length);
  }
});

test("templates within each other are coloured a few levels deep, wherever a piece begins", () => {
  const code = `${"`${".repeat(900)}${"\n".repeat(4000)}`;
  const pieces = colouredPieces(highlight(code, "js")!);
  expect(pieces.map(({ markup }) => textOf(markup)).join("")).toBe(code);
  // Each piece opens again what is still open at its start: at most 20 elements, however deep the
  // templates go.
  for (const { markup } of pieces) expect(markup.match(/<span/g)!.length).toBeLessThan(30);
});
