/*
 * Checks how `AgentEdits` keeps a field's text while saves fail or overtake each other, and how
 * drafts outlive the object through its storage. The first test answers each save by hand, so that
 * the order of the answers is fixed; the second builds new instances over one storage in place of
 * a page load. Instances are gathered in `opened` and disposed after each test.
 */
import { afterEach, expect, test, vi } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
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

  // Both saves start before either is answered, so `answers[0]` belongs to "one" and `answers[1]`
  // to "two".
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

test("what is being written is there again when the page is loaded anew, until it is saved or given up", async () => {
  const storage = new MemoryStorage();
  const open = () => {
    const edits = new AgentEdits(async () => {}, storage);
    opened.push(edits);
    return edits;
  };
  const edits = open();
  for (const field of ["name", "timing", "prompt"] as const) edits.write("a", field, "Hola", "Hello");
  await edits.save("a", "name", "Hola");
  edits.discard("a", "timing");
  // Each read builds a fresh instance, so the text can come only from the storage.
  const written = (["name", "timing", "prompt"] as const).map(
    (field) => open().edit$("a", field).value?.text,
  );
  expect(written).toEqual([undefined, undefined, "Hola"]);
});
