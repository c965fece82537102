import { expect, test } from "vitest";
import { splitTextLinks } from "./text-links";

const longAddress = `https://a.b/${"x".repeat(1012)}`;

test.each<[string, Record<string, string>]>([
  ["see https://a.b/c?d and http://e.f/", { "https://a.b/c?d": "https://a.b/c?d" }],
  ["(https://a.b/c)\n\nfile:///x y", { "https://a.b/c": "https://a.b/c", "file:///x": "file:///x" }],
  ['  File "/app/x/y.py", line 42, in run', { '"/app/x/y.py", line 42': "/app/x/y.py:42" }],
  ["    at async run (/app/x/y.js:12:5)", { "/app/x/y.js:12:5": "/app/x/y.js:12:5" }],
  ["at run (/app/x/y.js:12:5)", {}],
  ["file:readme", {}],
  [longAddress, { [longAddress]: longAddress }],
  [`${longAddress}x`, {}],
])("finds the links in %j", (text, links) => {
  const pieces = splitTextLinks(text);
  expect(pieces.map((piece) => piece.text).join("")).toBe(text);
  expect(
    Object.fromEntries(pieces.flatMap((piece) => (piece.href ? [[piece.text, piece.href]] : []))),
  ).toEqual(links);
});
