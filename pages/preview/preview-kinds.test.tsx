/*
 * Runs payloads of many types and shapes through previewOf and checks what is shown and what a
 * save would get. Data that doesn't fit its type must give undefined instead of an error, since
 * payloads can have any shape.
 */
import { expect, test, vi } from "vitest";
import type { PreviewPlace } from "./preview-kind";
import { previewOf } from "./preview-kinds";

/**
 * Starts with a slash like a path, yet has to be taken for image data.
 */
const photo = `/9j/4AAQSkZJRgABAQ${"A".repeat(60)}`;
const place: PreviewPlace = {
  kind: "node",
  name: "crop",
  // The prefix shows in the expected values which addresses went through the resolver.
  resolveFile: (address) => `files:${address}`,
};

// In the first row the number and null are dropped, which leaves one picture and so a single
// "media" download.
test.each([
  ["image", ["https://a.test/1.png?size=2", 2, null], ["media", "https://a.test/1.png?size=2&t=5"]],
  ["image", ["blob:1", "/tmp/b.png"], ["multimedia", ["blob:1", "files:file:///tmp/b.png"], "crop"]],
  ["image", "iVBORw0", ["media", "data:image/png;base64,iVBORw0"]],
  ["image", photo, ["media", `data:image/png;base64,${photo}`]],
  ["audio", "file:///tmp/a.mp3", ["media", "files:file:///tmp/a.mp3"]],
  ["markdown", "# A", ["raw", "# A", "md"]],
  ["table", { columns: ["a"], rows: [["1"], 2] }, undefined],
  ["table", { columns: [], rows: [], row_count: { toString: 1 } }, undefined],
  ["table", "/tmp/a.csv", undefined],
  ["text/", { a: 1 }, undefined],
])("a payload of the type %s with %j is shown, and saved as %j", (type, data, download) => {
  // The clock stands at 5, which becomes the time of first showing and appears as t=5 in the first
  // row.
  vi.setSystemTime(5);
  const preview = previewOf({ type, data }, place);
  vi.useRealTimers();
  expect(preview).toMatchObject({ view: expect.anything() });
  expect(preview!.download).toEqual(download);
});

// The type "constructor" finds nothing because the kinds are in a Map; a lookup in a plain object
// would find an inherited function.
test.each([
  ["image", [1, 2]],
  ["video", null],
  ["html", { text: "<p>" }],
  ["table", { columns: ["a"] }],
  ["iframe", "javascript:alert(1)"],
  ["iframe", `${location.origin}/settings`],
  ["constructor", "anything"],
])("of a payload of the type %s with %j there is nothing to see", (type, data) => {
  expect(previewOf({ type, data }, place)).toBeUndefined();
});

test("a site whose address is longer than any server takes is never asked for", () => {
  const data = `https://a.test/${"a".repeat(100_000)}`;
  expect(previewOf({ type: "iframe", data }, place)).toBeUndefined();
});
