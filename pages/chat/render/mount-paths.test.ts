/*
 * Runs one translator over texts with a full stop after a path, nested folders, names that merely
 * begin alike, a folder without a host path, and a web address.
 */
import { expect, test } from "vitest";
import { createPathTranslator } from "./mount-paths";

test.each([
  ["in /zavik-driver/a/x.txt.", "in /home/me/a/x.txt."],
  ["/zavik-driver/a/inner/x and /zavik-driver/a", "/mnt/inner/x and /home/me/a"],
  ["/zavik-driver/a-old/x, /zavik-driver/a.txt", "/zavik-driver/a-old/x, /zavik-driver/a.txt"],
  ["/zavik-driver/gone/x", "/zavik-driver/gone/x"],
  ["[a](https://b.c/?d=/zavik-driver/a) /zavik-driver/a", "[a](https://b.c/?d=/zavik-driver/a) /home/me/a"],
])("%s becomes %s", (text, expected) => {
  // The inner folder comes after the one around it, so the cases pass only if length decides and
  // not the order given.
  const translate = createPathTranslator([
    { containerPath: "/zavik-driver/a/", hostPath: "/home/me/a/" },
    { containerPath: "/zavik-driver/a/inner", hostPath: "/mnt/inner" },
    { containerPath: "/zavik-driver/gone", hostPath: "" },
  ]);
  expect(translate(text)).toBe(expected);
});
