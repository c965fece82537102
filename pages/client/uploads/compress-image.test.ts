/*
 * Checks which files are left alone, which are replaced by a smaller JPEG, and which are refused.
 * The shrinking is passed in as a function that answers a blob of a chosen size, so no worker
 * runs.
 */
import { expect, test } from "vitest";
import { compressImage } from "./compress-image";

/**
 * The code under test reads only size and type, so no bytes are needed.
 */
const blobOf = (size: number, type = "") => ({ size, type }) as Blob;

// The first two never reach `shrink`, hence no `best`: exactly 2,900,000 bytes isn't over the
// target, and a GIF isn't compressible. The third is kept because 2,950,000 is below both
// 2,960,000 and the hard limit.
test.each([
  { name: "a picture within the target", file: blobOf(2_900_000, "image/png"), fileName: "a.png" },
  { name: "a large file of another kind", file: blobOf(9_000_000, "image/gif"), fileName: "a.gif" },
  {
    name: "a picture that the service takes and no version makes smaller",
    file: blobOf(2_950_000, "image/png"),
    fileName: "a.png",
    best: 2_960_000,
  },
])("$name stays as it is", async ({ best, ...original }) => {
  const shrink = async () => blobOf(best!);
  expect(await compressImage(original, undefined, shrink)).toBe(original);
});

test.each([
  { fileName: "Photo.PNG", type: "image/png", renamed: "Photo.jpg" },
  { fileName: "scan.v2.WEBP", type: "", renamed: "scan.v2.jpg" },
  { fileName: " ", type: "image/avif", renamed: "image.jpg" },
])("a large picture named '$fileName' becomes $renamed", async ({ fileName, type, renamed }) => {
  const smaller = blobOf(2_000_000);
  const original = { file: blobOf(20_000_000, type), fileName };
  expect(await compressImage(original, undefined, async () => smaller)).toEqual({
    file: smaller,
    fileName: renamed,
  });
});

test("a picture that no version makes small enough is refused with its sizes", async () => {
  const original = { file: blobOf(4_000_000, "image/jpeg"), fileName: "a.jpg" };
  // Sizes are divided by 2 ** 20: 3,000,000 bytes show as 2.9 MB and 3,100,000 as 3.0 MB.
  await expect(compressImage(original, undefined, async () => blobOf(3_100_000))).rejects.toThrow(
    "Image is larger than 2.9 MB and could not be compressed automatically. Best compressed size: 3.0 MB.",
  );
});
