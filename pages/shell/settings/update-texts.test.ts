/*
 * Pins down what users see of raw update data: errors without addresses and paths, and odd numbers
 * and dates.
 */
import { expect, test } from "vitest";
import { clampPercent, formatReleaseDate, redactErrorDetails, updateErrorTitle } from "./update-texts";

// A path ends at a space, a quote or a closing bracket, so " b" survives in the third row and the
// brackets in the fourth.
test.each([
  ["GET https://releases.test/a?b=1 failed", "GET <remote-url> failed"],
  ['see "http://127.0.0.1:80/x"', 'see "<remote-url>"'],
  ["rename '/Users/alex/Library/a b'", "rename '<local-path> b'"],
  ["at /private/var/x (/var/folders/y/z:1)", "at <local-path> (<local-path>)"],
  ["EPERM C:\\Users\\alex\\x.exe", "EPERM <local-path>"],
  ["Error: 12:30\\n", "Error: 12:30\\n"],
])("%s is shown as %s", (error, shown) => {
  expect(redactErrorDetails(error)).toBe(shown);
});

test("odd values of an update are shown as something sensible", () => {
  // Whatever isn't a finite number counts as 0.
  expect([150, -1, Number.NaN, undefined, 42.5].map(clampPercent)).toEqual([100, 0, 0, 0, 42.5]);
  expect([undefined, "", "soon"].map(formatReleaseDate)).toEqual(["—", "—", "soon"]);
  expect(updateErrorTitle("SHA512 checksum mismatch, expected x")).toBe("settings.aboutChecksumMismatch");
});
