/*
 * Checks which encoding is chosen for bytes with and without a mark.
 */
import { expect, test } from "vitest";
import { decodeText } from "./decode-text";

// The cut text keeps two of its three foreign characters, more than half, so it stays UTF-8.
test.each([
  { writer: "in UTF-8", bytes: "e88cb63b3120e282ac", text: "茶;1 €" },
  { writer: "in UTF-8, but cut in the middle of a character", bytes: "e88cb6e88cb6e88c", text: "茶茶\uFFFD" },
  { writer: "by Excel as Unicode text", bytes: "fffe368309003100", text: "茶\t1" },
  { writer: "by Excel in China", bytes: "b2e82c31", text: "茶,1" },
])("a file that was written $writer can be read", ({ bytes, text }) => {
  expect(decodeText(Buffer.from(bytes, "hex"))).toBe(text);
});
