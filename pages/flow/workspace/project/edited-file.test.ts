/*
 * Checks how an EditedFile keeps a draft on top of the project's text, and when that draft is
 * handed over. Each test opens a project whose script holds "a = 1", writes through the editor and
 * compares its text with what the project has. The editor is disposed before the project closes,
 * since disposing still collects a last draft.
 */
import { expect, test } from "vitest";
import { workspacePath } from "#/pages/client/workspace-paths";
import { EditedFile } from "./edited-file";
import { openTestProject } from "./test-project";

const path = workspacePath("scripts", "main.py");

async function openFile() {
  const { files, project, close } = await openTestProject({ "scripts/main.py": "a = 1" });
  return { file: new EditedFile(project, path), files, project, close };
}

test("a file has what was written when others read or run it, and when its editor closes", async () => {
  const { file, files, project, close } = await openFile();
  file.write("a = 2");
  // The editor shows the text at once, while the save has yet to wait for its 500 ms.
  expect([file.text$.peek(), project.saves.state$.peek().kind]).toEqual(["a = 2", "waiting"]);
  expect(files.read(path)).toBe("a = 2");
  file.write("a = 3");
  file.dispose();
  expect(project.files.peek(path)).toBe("a = 3");
  await close();
});

test("storing a text never shows an older one meanwhile", async () => {
  const { file, project, close } = await openFile();
  const seen: (string | undefined)[] = [];
  const stop = file.text$.subscribe((text) => seen.push(text));
  for (const text of ["a = 2", "a = 23"]) {
    file.write(text);
    file.settle();
  }
  // Were a draft cleared before its text is stored, "a = 1" would appear here too.
  expect(seen).toEqual(["a = 2", "a = 23"]);
  expect(project.files.peek(path)).toBe("a = 23");
  stop();
  file.dispose();
  await close();
});

test("what others write later counts, and a file that isn't there is never made by looking", async () => {
  const { file, files, project, close } = await openFile();
  file.write("mine");
  files.write(path, "theirs");
  expect(file.text$.peek()).toBe("theirs");
  files.remove(path);
  expect(file.text$.peek()).toBeUndefined();
  // The removal has cleared the draft, so closing finds nothing to collect and doesn't bring the
  // file back.
  file.dispose();
  expect(project.files.peek(path)).toBeUndefined();
  await close();
});

test("what somebody is typing is joined with what comes into the file meanwhile", async () => {
  const { file, files, project, close } = await openFile();
  file.write("a = 1\nb = 2");
  // Both start from "a = 1": the draft adds a line below it and this save one above, so the join
  // keeps both.
  project.saves.schedule(path, () => "import tea\na = 1", 0);
  project.saves.collect(path);
  expect(file.text$.peek()).toBe("import tea\na = 1\nb = 2");
  expect(files.read(path)).toBe("import tea\na = 1\nb = 2");
  file.dispose();
  await close();
});
