/*
 * Checks that the assistant's questions survive malformed input. Unreadable options and questions
 * drop out singly, while a shape without readable questions gives an empty list.
 */
import { expect, test } from "vitest";
import { questionsOf, readPart } from "./part";

const tea = { question: "Tea?", header: "Drink", options: [{ label: "Yes" }], multiSelect: true };

test.each([
  [{ questions: [tea] }, [tea]],
  [{ questions: tea }, [tea]],
  [{ questions: [{ ...tea, options: [{ label: "Yes", description: {} }, { label: 1 }, null] }, 1] }, [tea]],
  [{ questions: [{ question: {}, header: [], options: "Yes", multiSelect: 1 }] }, [{ question: "" }]],
  [{ questions: "Tea?" }, []],
  [[tea], []],
])("with %j the assistant asks %j, also when it writes that as a text", (asked, questions) => {
  // The object is read along with the part; its JSON text stays a text until `questionsOf` parses
  // it.
  for (const each of [asked, JSON.stringify(asked)]) {
    const part = readPart({ kind: "request", id: "1", name: "ask_user_questions", arguments: each });
    expect(part?.kind === "request" && questionsOf(part)).toEqual(questions);
  }
});
