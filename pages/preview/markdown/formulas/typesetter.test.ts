import { expect, test } from "vitest";
import { typeset } from "./typesetter";

const matrix = (rows: number) => String.raw`\begin{matrix}${"a&a&a&a&a\\\\".repeat(rows)}\end{matrix}`;

test.each([
  ["a sum", String.raw`\sum_{i=0}^n \frac{a_i}{b}`, true],
  ["a definition of one's own", String.raw`\newcommand{\half}{\frac12} \half + \half`, true],
  ["a matrix", matrix(20), true],
  // These would hold the page up, the last one for minutes.
  ["a matrix of 40,000 cells", matrix(8000), false],
  ["many empty cells", String.raw`\begin{matrix}${"&".repeat(3000)}\end{matrix}`, false],
  ["a long definition", String.raw`\def\a{${"x".repeat(2000)}}${String.raw`\a`.repeat(900)}`, false],
  // This would take the whole page along.
  ["a sign with an endless number", String.raw`\char"${"a".repeat(30)}`, false],
])("%s", (_name, source, isSet) => {
  expect(typeset(source, true)?.includes("<math") ?? false).toBe(isSet);
});
