/*
 * Checks the fallback of copyText with a clipboard that rejects, once where execCommand succeeds
 * and once where it fails.
 */
import { afterEach, expect, test, vi } from "vitest";
import { copyText } from "./clipboard-text";

afterEach(() => {
  Reflect.deleteProperty(document, "execCommand");
});

test("where the clipboard refuses, the text is copied from a hidden area that doesn't stay", async () => {
  vi.stubGlobal("navigator", { clipboard: { writeText: () => Promise.reject(new Error("no focus")) } });
  const copied: unknown[] = [];
  // push returns the new length, here 1, so the command reports success.
  document.execCommand = () => !!copied.push((document.activeElement as HTMLTextAreaElement).value);
  await copyText("first # never\rrun\x0F");
  document.execCommand = () => false;
  await expect(copyText("second")).rejects.toThrow("Fallback copy failed");
  // The carriage return became a newline and \x0F was dropped.
  expect([copied, document.querySelector("textarea")]).toEqual([["first # never\nrun"], null]);
});
