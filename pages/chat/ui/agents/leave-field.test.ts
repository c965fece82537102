/*
 * Runs each kind of text through leaveField twice, once left by a key and once by going elsewhere.
 */
import { expect, test } from "vitest";
import { leaveField } from "./leave-field";

// The row with " " shows that blanks aren't trimmed: only a truly empty text counts as empty.
test.each([
  { text: "new", hasChanged: true, byKey: "save", byFocus: "save" },
  { text: " ", hasChanged: true, byKey: "save", byFocus: "save" },
  { text: "saved", hasChanged: true, byKey: "close", byFocus: "close" },
  { text: "", hasChanged: true, byKey: "stay", byFocus: "close" },
  { text: "refused", hasChanged: false, byKey: "save", byFocus: "stay" },
])("$text: $byKey by a key, $byFocus by going elsewhere", ({ byKey, byFocus, ...field }) => {
  // The saved text is "saved" in every row, so the row with that same text closes either way.
  const leave = (isDeliberate: boolean) => leaveField({ ...field, savedText: "saved", isDeliberate });
  expect([leave(true), leave(false)]).toEqual([byKey, byFocus]);
});
