import { afterEach, expect, test, vi } from "vitest";
import { AgentEdits } from "./agent-edits";

const opened: AgentEdits[] = [];
afterEach(() => opened.splice(0).forEach((edits) => edits.dispose()));

test("a refused text waits in its field, unless a later one has taken its place", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const refused = new Error("refused");
  const answers: ((isTaken: boolean) => void)[] = [];
  const edits = new AgentEdits(
    () =>
      new Promise((resolve, reject) => answers.push((isTaken) => (isTaken ? resolve() : reject(refused)))),
  );
  opened.push(edits);
  const prompt$ = edits.edit$("a", "prompt");

  const saved = ["one", "two"].map((text) => edits.save("a", "prompt", text));
  answers[0]!(false);
  await saved[0];
  expect(prompt$.value).toEqual({ kind: "saving", text: "two" });
  answers[1]!(false);
  await saved[1];
  expect(prompt$.value).toEqual({ kind: "failed", text: "two", error: refused });
  expect(edits.edit$("a", "name").value).toBeUndefined();

  const again = edits.save("a", "prompt", "two");
  answers[2]!(true);
  await again;
  expect(prompt$.value).toBeUndefined();
});
