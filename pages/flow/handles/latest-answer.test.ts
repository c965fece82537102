/*
 * Steers a LatestAnswer by hand: each promise that its finder returns stays open until the test
 * settles it.
 */
import { expect, test, vi } from "vitest";
import { LatestAnswer } from "./latest-answer";

test("asks once at a time, and again for what was asked meanwhile, whatever became of the former question", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const asked: { question: string; answer: (answer: string) => void; fail: (error: Error) => void }[] = [];
  const answers = new LatestAnswer(
    (question: string) => new Promise<string>((answer, fail) => void asked.push({ question, answer, fail })),
  );
  answers.ask("a");
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  // While "a" is open these only replace the stored question, so "b" is dropped and "c" is asked
  // once "a" has failed.
  for (const question of ["b", "c"]) answers.ask(question);
  asked[0]!.fail(new Error("failed"));
  await vi.waitFor(() => expect(asked.map(({ question }) => question)).toEqual(["a", "c"]));
  asked[1]!.answer("C");
  await vi.waitFor(() => expect(answers.answer$.peek()).toBe("C"));
  // No question clears the answer without calling the finder.
  answers.ask(undefined);
  await vi.waitFor(() => expect(answers.answer$.peek()).toBeUndefined());
  answers.dispose();
});
