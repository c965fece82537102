/*
 * Runs MarkdownBlocks, and at times the lexer alone, on texts that grow or are costly to read or
 * draw. A reader keeps its blocks from one update to the next, so some tests feed it ever longer
 * beginnings of one text and compare the last answer with the first. One update reads a single
 * slice; longer texts need it again until isBehind is false. The clock is passed in where resting
 * matters: one that stands at 0 never makes a reader rest.
 */
import type { Tokens } from "marked";
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import { MarkdownBlocks } from "./markdown-blocks";
import { markdownSyntax } from "./markdown-syntax";

test("a text that takes long to draw rests before it grows on, but its end comes at once", () => {
  let now = 0;
  const reader = new MarkdownBlocks(markdownSyntax, () => now);
  const read = (text: string, isGrowing = true) =>
    reader
      .update(text, isGrowing)
      .map(({ source }) => source)
      .join("");
  expect(read("Tea")).toBe("Tea");
  now = 100;
  // Reading began at 0 and was drawn at 100. That is more than 10 ms, so the reader rests five
  // times as long, until 600, which is 500 from now.
  expect(reader.drawn()).toBe(500);
  expect(read("Tea is")).toBe("Tea");
  now = 600;
  expect(read("Tea is")).toBe("Tea is");
  now = 700;
  reader.drawn();
  // The reader now rests until 1200, but a text that has ended is read regardless.
  expect(read("Tea is hot.", false)).toBe("Tea is hot.");
  // This doesn't begin with the text before it, so neither the rest nor the old blocks hold.
  expect(read("Coffee")).toBe("Coffee");
});

test("a long list grows at its end alone, and goes on counting", () => {
  const reader = new MarkdownBlocks(markdownSyntax, () => 0);
  const text = "1. Tea\n".repeat(50);
  // 300 letters hold 42 items of seven letters and most of another, enough for two full blocks and
  // a third. Only the last two blocks stay open, so the first is settled from here on.
  const begun = reader.update(text.slice(0, 300), true);
  for (let length = 301; length < text.length; length++) reader.update(text.slice(0, length), true);
  const blocks = reader.update(text, false);
  const lists = blocks.map(({ tokens, continues }) => {
    const { start, items } = tokens[0] as Tokens.List;
    return { start, items: items.length, continues };
  });
  // Each item is written as "1.", so 21 and 41 come from the number of the block that is
  // continued, plus the items before.
  expect(lists).toEqual([
    { start: 1, items: 20, continues: false },
    { start: 21, items: 20, continues: true },
    { start: 41, items: 10, continues: true },
  ]);
  // Identity matters, not equality: an unchanged block has to stay the same object.
  expect(blocks[0]).toBe(begun[0]);
});

test("a long table grows at its end alone, and keeps its head in sight", () => {
  const reader = new MarkdownBlocks(markdownSyntax, () => 0);
  const text = `| Tea |\n|---|\n${"| Green |\n".repeat(120)}`;
  // The head takes 14 letters and a row 10, so 113 whole rows are there already, and the first 50
  // are settled.
  const begun = reader.update(text.slice(0, 1150), true);
  for (let length = 1151; length < text.length; length++) reader.update(text.slice(0, length), true);
  const blocks = reader.update(`${text}\nHot.`, false);
  const tables = blocks.slice(0, -1).map(({ tokens }) => {
    const { header, rows } = tokens[0] as Tokens.Table;
    return [header[0]!.text, rows.length];
  });
  expect(tables).toEqual([
    ["Tea", 50],
    ["Tea", 50],
    ["Tea", 20],
  ]);
  expect(blocks[0]).toBe(begun[0]);
});

test("a long table that is written as markup has each row once, and its head above all, also while it grows", () => {
  const rows = Array.from({ length: 900 }, (_, index) => `<tr><td>${index}</td><td>Some words</td></tr>\n`);
  const text = `<table>\n<thead><tr><th>Tea</th></tr></thead>\n<tbody>\n${rows.join("")}</tbody>\n</table>\n\nHot.`;
  const reader = new MarkdownBlocks(markdownSyntax, () => 0);
  // Steps of 777 letters end at changing places, also within a tag or a row.
  for (let length = 500; length < text.length; length += 777) reader.update(text.slice(0, length), true);
  let blocks;
  do blocks = reader.update(text, false);
  while (reader.isBehind);
  const tables = blocks
    .slice(0, -1)
    .map(({ tokens }) => (tokens as Tokens.HTML[]).map(({ text }) => text).join(""));
  expect(tables.length).toBeGreaterThan(1);
  // A block that ends before the table does gets a closing tag of its own, so each can be drawn by
  // itself.
  for (const table of tables) expect(table).toMatch(/^<table>\s*<thead>.*<\/thead>[^]*<\/table>\s*$/);
  expect(tables.join("").match(/<td>\d+/g)).toEqual(rows.map((_, index) => `<td>${index}`));
});

test.each(["Some **hot** tea. ", "绿茶**很烫**，", "A line\n"])(
  "a long paragraph of %j grows at its end alone",
  (words) => {
    const reader = new MarkdownBlocks(markdownSyntax, () => 0);
    // The quotient is seldom whole, and repeat cuts off its fraction: 18 letters are repeated 277
    // times.
    const text = words.repeat(5000 / words.length);
    const begun = reader.update(text, true);
    for (let length = 0; length < text.length; length += 50)
      reader.update(text + text.slice(0, length), true);
    const blocks = reader.update(text + text, false);
    expect(blocks[0]).toBe(begun[0]);
    expect(blocks.length).toBeGreaterThan(3);
    expect(blocks.map(({ source }) => source).join("")).toBe(text + text);
    // The first block may have undefined here instead of false, hence Boolean.
    expect(blocks.map(({ continues }) => Boolean(continues))).toEqual(blocks.map((_, index) => index > 0));
  },
);

test.each([
  { begun: "In $HOME ", rest: "and elsewhere ", waits: false },
  { begun: "In $x = ", rest: String.raw`\frac{1}{2} + `, waits: true },
])(
  "what follows '$begun' waits for the end of a formula, also for long: $waits",
  ({ begun, rest, waits }) => {
    const text = `${begun}${rest.repeat(20)}a`;
    const [paragraph] = new MarkdownBlocks(markdownSyntax).update(text, true);
    // A dollar sign that may open a formula holds back all that follows it, so only "In" is shown.
    // One before a mere name hides nothing.
    expect(paragraph?.source).toBe(waits ? "In" : text);
  },
);

test.each([
  ["当$x=1，y=2$时，$x>0，$则", ["x=1，y=2", "x>0，"]],
  ["$AAPL上涨而$MSFT下跌，$GOOG不变", []],
])("%s has the formulas %j", (text, formulas) => {
  const [paragraph] = markdownSyntax.lexer(text) as Tokens.Paragraph[];
  const found = paragraph!.tokens.filter(({ type }) => type.includes("formula"));
  expect(found.map((token) => (token as Tokens.Generic)["text"])).toEqual(formulas);
});

test.each([
  ["**green tea**, ", 400],
  ["2 * 3 of *green tea* ", 400],
  ["**绿 茶**，", 400],
  ["and $x_1 + a_2 + b_3 + y$ ", 100],
])("all marks of a paragraph full of '%s' find their ends", (words, count) => {
  // A single update reads at most 16,000 letters here. The longest of these texts has 8,400, so no
  // loop is needed.
  const blocks = new MarkdownBlocks(markdownSyntax).update(words.repeat(count), false);
  const tokens = blocks.flatMap((block) => (block.tokens[0] as Tokens.Paragraph).tokens);
  expect(tokens.filter(({ type }) => /^(?:strong|em)$|formula/.test(type))).toHaveLength(count);
});

test.each([
  ["names of a long address", `[tea]: https://a.test/${"x".repeat(3000)}\n\n${"[tea] ".repeat(2000)}`],
  ["rows below a long head", `|${"[a](b)".repeat(1000)}|\n|-|\n${"|a\n".repeat(5000)}`],
])("%s don't fill the page with it, whether more text comes or not", (_, text) => {
  for (const isGrowing of [true, false]) {
    const reader = new MarkdownBlocks(markdownSyntax);
    let blocks;
    do blocks = reader.update(text, isGrowing);
    while (reader.isBehind);
    // A block that has become plain text has no tokens and adds no markup to this sum.
    const markup = blocks.map(({ tokens }) => markdownSyntax.parser([...tokens])).join("");
    expect(markup.length).toBeLessThan(500_000);
  }
});

/**
 * A cell has 182 letters, of which a reader sees eight. The 630 cells below come to more than
 * 100,000 letters.
 */
const person =
  '<td align="center" width="14.28%"><a href="https://a.test/people/somebody"><img src="https://a.test/pictures/somebody.png" width="100" alt="Somebody"/><br /><b>Somebody</b></a></td>\n';

// They stood there as they were written.
test.each([
  [
    "a list of changes that unfolds",
    `<details>\n\n${"## A day\n\n- a change\n- a change\n\n".repeat(600)}</details>\n`,
  ],
  ["a table of people", `<table>\n${`<tr>\n${person.repeat(7)}</tr>\n`.repeat(90)}</table>\n`],
])("%s is read as markup", (_, text) => {
  const reader = new MarkdownBlocks(markdownSyntax);
  let blocks;
  do blocks = reader.update(text, false);
  while (reader.isBehind);
  expect(blocks.filter(({ isPlain }) => isPlain)).toEqual([]);
});

test.each([
  ["formulas without an end", "\\[\n".repeat(40_000)],
  [
    "a note for each word",
    Array.from({ length: 20_000 }, (_, index) => `[^${index}]: [tea] [tea]\n\n`).join(""),
  ],
  ["lists within each other", `${"- ".repeat(5000)}a\nb\n\n`.repeat(10)],
  ["a read-me of 1 MB", "Some **hot** tea.\n\n## More\n\n- green\n- black\n\n".repeat(20_000)],
])("the page can do other things while it reads %s", (_, text) => {
  const reader = new MarkdownBlocks(markdownSyntax);
  let longestMs = 0;
  let blocks;
  do {
    const workedMs = countWork();
    blocks = reader.update(text, false);
    // What counts is the slowest single update, since the page gets its turn between two of them.
    longestMs = Math.max(longestMs, workedMs());
  } while (reader.isBehind);
  expect(longestMs).toBeLessThan(1000);
  // The last block begins in the last tenth, so the text wasn't left over as one long block.
  expect(blocks.at(-1)!.start).toBeGreaterThan(text.length * 0.9);
});

test.each([
  [3, 9, "table"],
  [1000, 5000, "paragraph"], // of five million cells
])("%i columns with %i short rows are a %s", (columns, rows, type) => {
  const text = `${"|a".repeat(columns)}|\n${"|-".repeat(columns)}|\n${"|b\n".repeat(rows)}`;
  expect(markdownSyntax.lexer(text)[0]!.type).toBe(type);
});

test("a text full of formulas is drawn few at a time", () => {
  // A whole slice would hold about 760 of these paragraphs. It is halved while it has too many
  // formula marks, down to 1,000 letters at the least.
  const blocks = new MarkdownBlocks(markdownSyntax).update("Some $x^2$ and $y$.\n\n".repeat(2000), true);
  const formulas = blocks.flatMap(({ source }) => source.match(/\$x/g) ?? []);
  expect(formulas.length).toBeLessThan(100);
});

test("rows of a formula need no other marks around them, and nobody sees their source", () => {
  const rows = String.raw`\begin{align*}
a &= b \\
\end{align*}`;
  // No empty line stands before the rows, so they have to end the paragraph themselves.
  const text = `So:\n${rows}\n\nEnd`;
  const reader = new MarkdownBlocks(markdownSyntax, () => 0);
  // Every beginning of the text is read, so a half-written "\begin" would show up among the
  // paragraphs.
  const steps = Array.from(text, (_, index) => reader.update(text.slice(0, index + 1), true));
  const shown = steps.flat().filter(({ tokens }) => tokens[0]!.type === "paragraph");
  expect(new Set(shown.map(({ source }) => source.trim()))).toEqual(
    new Set(["S", "So", "So:", "E", "En", "End"]),
  );
  expect(steps.at(-1)![1]!.tokens[0]).toMatchObject({ text: rows });
});
