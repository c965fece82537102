/*
 * Checks where a transcript lands in a text, and when a space is put around it.
 */
import { expect, test } from "vitest";
import { insertTranscriptAtSelection } from "./insert-transcript";

// A single bar marks the cursor, two enclose a selection that gets replaced. With `since` the text
// has changed meanwhile, so the transcript goes to its end.
test.each([
  { text: "ab|cd", said: " x ", result: "ab x cd" },
  { text: "a|bc|d", said: "x", result: "a x d" },
  { text: "hello |", said: "x", result: "hello x" },
  { text: "hello|", said: "  ", result: "hello" },
  { text: "  |", said: "x", result: "x" },
  { text: "请画|海", said: "一片", result: "请画一片海" },
  { text: "a|b", since: "changed", said: "x", result: "changed x" },
])("$said said in $text gives $result", ({ text, since, said, result }) => {
  const [before = "", selected = "", after] = text.split("|");
  const value = text.replaceAll("|", "");
  const end = after === undefined ? before.length : before.length + selected.length;
  expect(insertTranscriptAtSelection(since ?? value, said, { start: before.length, end, value })).toBe(
    result,
  );
});
