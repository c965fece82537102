// oxlint-disable no-restricted-imports -- the functions that the host hands in
import * as files from "node:fs/promises";
import { tmpdir } from "node:os";
import { expect, test } from "vitest";
import { WholeFile } from "./whole-file";

test("keeps the order of its writes, and a failed one leaves the former text", async () => {
  const root = await files.mkdtemp(`${tmpdir()}/whole-file-`);
  let full = false;
  const writeFile = async (path: string, text: string) => {
    // A full disk leaves "th" of "third" in the file beside, and the error keeps the rename from
    // happening, so "settings.json" still holds "second".
    await files.writeFile(path, full ? text.slice(0, 2) : text);
    if (full) throw new Error("disk full");
  };
  const file = new WholeFile(`${root}/new/folder`, "settings.json", { ...files, writeFile });
  expect(await file.read()).toBeUndefined();
  const writes = [file.write("a long first text"), file.write("second")];
  // Neither write is awaited yet: the read waits its turn behind both and so finds the later text.
  expect(await file.read()).toBe("second");
  await Promise.all(writes);

  full = true;
  await expect(file.write("third")).rejects.toThrow("disk full");
  expect(await file.read()).toBe("second");
  await file.remove();
  // A second removal finds no file, and passes because of `force`.
  await file.remove();
  expect(await file.read()).toBeUndefined();
  await files.rm(root, { recursive: true });
});
