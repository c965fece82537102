/*
 * Checks how a download gets its name and how the first bytes of an image reveal its kind, mostly
 * through tables whose rows are tests of their own. The two halves meet only in the extension: the
 * naming rows pass it in as a plain word, the later ones derive it from bytes.
 */
import { expect, test } from "vitest";
import { chooseDownloadFileName, dedupeFileName } from "./file-name";
import { isTurnedPhoto, sniffImageExtension } from "./image-signature";

const octets = "application/octet-stream";
const picture = "https://a.test/pictures/cat%20one.webp?size=/large.jpg";

// An empty suggested name counts like a missing one, so the address gives the name. The content
// outranks the type: "cat.jpg" sent as PNG but found to be "jpeg" stays, since both extensions are
// of one family. The name of 100 letters takes 304 bytes; the first 210 hold 70 letters of three
// bytes, and ".jpg" follows.
test.each([
  // the name; the address, its type, the suggested name and what the content is
  ["preview.png", picture, "image/png", "preview", "png"],
  ["cat one.png", picture, "image/png", "", undefined],
  ["cat one.webp", picture, null, undefined, undefined],
  ["cat.jpg", picture, "image/png", "cat.jpg", "jpeg"],
  ["cat.png", picture, "image/png", "cat.jpg", "png"],
  ["cat.JPG", picture, "image/jpeg; charset=x", "cat.JPG", undefined],
  [".env.webp", picture, octets, ".env", undefined],
  ["report.pdf", "https://a.test/report.pdf", octets, "report.pdf", undefined],
  ["data.json", "https://a.test/", "application/json", "data.txt", undefined],
  ["server.log", "https://a.test/", "text/plain; charset=utf-8", "server.log", undefined],
  ["song.ogg", "https://a.test/", "audio/ogg", "song.ogg", undefined],
  ["table.csv", "https://a.test/", "application/vnd.ms-excel", "table.csv", undefined],
  ["download.bin", "https://a.test/", octets, undefined, undefined],
  ["_etc_passwd.bin", "https://a.test/%2Fetc%2Fpasswd", "constructor", undefined, undefined],
  ["a_b_c_.png", "https://a.test/%E0%A4%A", null, "a/b:c\0", "png"],
  ["photo_gpj.exe", "https://a.test/", null, "photo\u202Egpj.exe", undefined],
  ["download.png", "data:image/png;base64,iVBORw0KGgo/AAAA", "image/png", undefined, undefined],
  ["plan.ics", "data:application/octet-stream,a", octets, "plan.ics", undefined],
  ["plan.bin", "data:application/octet-stream,a", octets, "plan.lnk", undefined],
  ["plot.svg", "folder\\plot.svg#top", null, undefined, undefined],
  [`${"图".repeat(70)}.jpg`, "https://a.test/", "image/jpeg", `${"图".repeat(100)}.jpg`, undefined],
])(
  "%s is the name for %s of type %s, called %s and containing %s",
  (saved, src, contentType, name, content) => {
    const download = { src, contentType, suggestedName: name, detectedExtension: content };
    expect(chooseDownloadFileName(download)).toBe(saved);
  },
);

test("a name in use gets a number, also when only its case differs", () => {
  // The set is only read, so a caller has to add each name it takes, in lower case.
  const used = new Set(["plot.png", "plot-2.png", "notes"]);
  expect(["Plot.png", "notes", "new.png"].map((name) => dedupeFileName(used, name))).toEqual([
    "Plot-3.png",
    "notes-2",
    "new.png",
  ]);
});

/**
 * Each brand has to be four characters long, because the patterns step through them in fours.
 */
const box = (...brands: string[]) => `\0\0\0\x20ftyp${brands.join("")}`;

// An "avif" after 14 other brands is still found, after 15 no longer. In the row with 500 spaces
// "<svg" starts at byte 521, beyond the 512 that are looked at.
test.each([
  ["\x89PNG\r\n\x1a\n", "png"],
  ["\x89PNG\r\n", undefined],
  ["\xff\xd8\xff\xe0", "jpeg"],
  ["RIFF\x01\n\0\0WEBPVP8 ", "webp"],
  ["RIFF\x01\n\0\0WAVEfmt ", undefined],
  ["GIF89a", "gif"],
  [`BM\x46\0\0\0\0\0\0\0\x36\0\0\0\x28\0\0\0`, "bmp"],
  ["BMI,weight,height\n22,70,178", undefined],
  ["MM\0*\0", "tiff"],
  ["\0\0\x01\0\x01", "ico"],
  [box("mif1", "\0\0\0\0", "miaf", "avif"), "avif"],
  [box("heic", "\0\0\0\0", "mif1"), "heic"],
  [box("isom", "\0\0\0\0", "mp42"), undefined],
  [box(...Array<string>(14).fill("mif1"), "avif"), "avif"],
  [box(...Array<string>(15).fill("mif1"), "avif"), undefined],
  ['\xef\xbb\xbf \n<?xml version="1.0"?>\n<!-- plot -->\n<SVG>', "svg"],
  [`<?xml version="1.0"?>${" ".repeat(500)}<svg>`, undefined],
  ["<html><svg>", undefined],
])("%j begins a file of the kind %s", (start, kind) => {
  // Latin-1 turns each character into one byte; UTF-8 would make two of \x89.
  expect(sniffImageExtension(Buffer.from(start, "latin1"))).toBe(kind);
});

const photo = (exif: string) => Buffer.from(`\xff\xd8\xff\xe1\x01\0Exif\0\0${exif}`, "latin1");

// The values 6 and 8 mean turned, in either order of bytes; 1 means upright.
test.each([
  ["MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\x06\0\0", true],
  ["II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0\x08\0\0\0", true],
  ["MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\x01\0\0", false],
  ["", false],
])("a photograph with the note %j lies on its side: %s", (exif, isTurned) => {
  expect(isTurnedPhoto(photo(exif))).toBe(isTurned);
});
