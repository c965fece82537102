/*
 * Replays typing, answers of the owner and leaving the field as a chain of pure steps over a
 * draft, then checks what the field would show.
 */
import { expect, test } from "vitest";
import { followValue, leaveDraft, type TextDraft, typeText } from "./text-draft";

const type = (text: string) => (draft: TextDraft) => typeText(draft, text);
const answer = (value: string) => (draft: TextDraft) => followValue(draft, value);

test.each([
  ["a late answer doesn't take back what was typed since", [type("a"), type("ab"), answer("a")], "ab"],
  ["once the owner has caught up, it may change the text", [type("a"), answer("a"), answer("b")], "b"],
  ["what the owner writes in another way shows so at the end", [type("1."), answer("1"), leaveDraft], "1"],
  ["a text stays until its owner answers", [type("a"), leaveDraft], "a"],
  ["and then gives way", [type("a"), leaveDraft, answer("b")], "b"],
] as const)("%s", (_, steps, shown) => {
  // Each step gets the draft of the one before. In the first case "ab" is ahead when "a" arrives,
  // so the text stays.
  const draft = steps.reduce<TextDraft>((former, step) => step(former), { value: "" });
  expect(draft.text ?? draft.value).toBe(shown);
});
