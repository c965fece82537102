/*
 * Typesets formulas that fit and others that take too much, and tells them apart by the MathML
 * element, which either output mode holds.
 */
import { expect, test } from "vitest";
import { typeset } from "./typesetter";

/**
 * Five cells a row: 20 rows make 100 cells.
 */
const matrix = (rows: number) => String.raw`\begin{matrix}${"a&a&a&a&a\\\\".repeat(rows)}\end{matrix}`;

// The digit's source has 497 letters, within the 500 of a row, so that only the count of signs
// from macros can refuse it.
test.each([
  ["a sum", String.raw`\sum_{i=0}^n \frac{a_i}{b}`, true],
  ["a definition of one's own", String.raw`\newcommand{\half}{\frac12} \half + \half`, true],
  [
    "definitions for a long formula",
    String.raw`\newcommand{\place}[1]{\mathbf{#1}}\def\d{\partial} ${String.raw`\frac{\d \place{x}}{\d t} + `.repeat(12)}0 \tag{1}`,
    true,
  ],
  ["a matrix", matrix(20), true],
  // These would hold the page up, the last one for minutes.
  ["a matrix of 40,000 cells", matrix(8000), false],
  ["many empty cells", String.raw`\begin{matrix}${"&".repeat(3000)}\end{matrix}`, false],
  ["a long definition", String.raw`\def\a{${"x".repeat(2000)}}${String.raw`\a`.repeat(900)}`, false],
  ["a digit that stands for much", String.raw`\def1{${"x".repeat(300)}}${"1".repeat(190)}`, false],
  ["copies of copies", String.raw`\def\a#1{${"#1".repeat(48)}}\a{\a{${"x".repeat(150)}}}`, false],
  [
    "a number that is used again",
    String.raw`\tag{${"x".repeat(2000)}}${String.raw`\df@tag`.repeat(200)}`,
    false,
  ],
  // This would take the whole page along.
  ["a sign with an endless number", String.raw`\char"${"a".repeat(30)}`, false],
])("%s", (_name, source, isSet) => {
  // A refusal is undefined, and a mistake that KaTeX merely marks has no such element: both count
  // as not set.
  expect(typeset(source, true)?.includes("<math") ?? false).toBe(isSet);
});
