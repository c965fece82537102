/*
 * Checks which kind of media an address leads to, and how marks for files are cut out of a text,
 * including unfinished and very many ones.
 */
import { expect, test } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { detectMediaKind } from "#/pages/client/media-kind";
import { takeMediaMarks } from "./media-marks";

// A listed host also covers its subdomains, but only at a dot: cdn.pictures.example is an image
// host, notpictures.example isn't. For a video host the path matters as well.
test.each([
  ["/tmp/report.PDF", "file"],
  ["/tmp/clip.MP4", "video"],
  ["notes.html#top", "html"],
  ["https://files.example/a.png?download=a.txt", "image"],
  ["https://files.example/a.mov", "file"],
  ["https://files.example/a.mov?format=MOV", "video"],
  ["https://files.example/a?fm=&f=mp3", "audio"],
  ["a?fm=png", "file"],
  ["https://cdn.pictures.example/a", "image"],
  ["https://notpictures.example/a", "file"],
  ["https://films.example/samples/a", "video"],
  ["https://films.example/about", "file"],
])("%s leads to a file of the kind %s", (address, kind) => {
  const restore = replaceDeployment({
    mediaHosts: { images: ["pictures.example"], videos: ["films.example"] },
  });
  expect(detectMediaKind(address)).toBe(kind);
  restore();
});

test("files that a text names in marks stand below it; one that is being written waits", () => {
  // The last mark has no closing bracket. It is held back while the text grows and stays as
  // written once the text is done.
  const text = "See [image: /tmp/a.png] or [file-preview:b.mp3]\n[video:/tmp/c";
  const files = [
    { kind: "image", address: "/tmp/a.png" },
    { kind: "audio", address: "b.mp3" },
  ];
  expect(takeMediaMarks(text, true)).toEqual({ text: "See  or", files });
  expect(takeMediaMarks(text, false)).toEqual({ text: "See  or \n[video:/tmp/c", files });
});

test("a text with marks that never end is read at once", () => {
  // Searching to the end from each of the 100,000 openings would take quadratic time.
  const text = `${"[image:".repeat(100_000)}${" ".repeat(300_000)}.`;
  expect(takeMediaMarks(text, false)).toEqual({ text, files: [] });
});
