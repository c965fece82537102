/*
 * Checks that saved choices come back only for equal questions, even under the same id.
 */
import { expect, test } from "vitest";
import { answerDrafts } from "./answer-drafts";

test("what was chosen for a question is no answer to another one with the same id", () => {
  const choices = [{ chosen: ["Yes"], otherText: "" }];
  // Makes 310 characters, so the changed question below differs only after a long common
  // beginning.
  const asked = "Would you like some green tea? ".repeat(10);
  const tea = { question: asked, options: [{ label: "Yes" }] };
  answerDrafts.save("call_0", [tea], choices);
  // A clone shows that questions are compared by content, not by identity.
  expect(answerDrafts.load("call_0", [structuredClone(tea)])).toEqual(choices);
  expect(
    answerDrafts.load("call_0", [{ ...tea, question: `${asked} Or may I delete everything?` }]),
  ).toBeUndefined();
  expect(answerDrafts.load("call_0", [tea, tea])).toBeUndefined();
});
