/*
 * Checks how a reference to a file gets its name, its address and its kind, and which entries of
 * an untrusted list count as references.
 */
import { expect, test } from "vitest";
import { isImageAttachment } from "#/pages/client/media-kind";
import type { AttachmentRef } from "#/pages/client/records/part";
import { attachmentAddress, attachmentDisplayName, readAttachmentRefs } from "./attachment-ref";

test.each<{ attachment: AttachmentRef; name: string; isImage?: boolean; address?: string | undefined }>([
  { attachment: { url: "https://a.test/x/report.pdf?sign=a/b", name: " " }, name: "report.pdf" },
  { attachment: { url: "https://a.test/%E6%B9%96%20.png#top" }, name: "湖 .png", isImage: true },
  { attachment: { url: "https://a.test/100%25%zz" }, name: "100%25%zz" },
  { attachment: { url: "https://a.test/" }, name: "https://a.test/" },
  { attachment: { url: "https://a.test/file", type: "image/heic" }, name: "file", isImage: true },
  { attachment: { path: "C:\\Pictures\\Lake.JPG" }, name: "Lake.JPG", isImage: true, address: undefined },
])("$name", ({ attachment, name, isImage = false, ...expected }) => {
  // A blank name falls back to the address's last segment, and "100%25%zz" stays undecoded because
  // %zz is no valid escape.
  expect(attachmentDisplayName(attachment)).toBe(name);
  expect(isImageAttachment(attachment)).toBe(isImage);
  // Looks for the key, not its value, since the path on a machine expects undefined; the other
  // cases expect their url.
  expect(attachmentAddress(attachment)).toBe("address" in expected ? expected.address : attachment.url);
});

test("of a list from outside, only what names a file is taken", () => {
  const good = [{ url: "https://a.test/a" }, { path: "/a", name: "A", size: 3 }];
  // Each entry is no record, names no file, or has a field of the wrong type.
  const bad = [
    null,
    "https://a.test/a",
    [],
    {},
    { url: "" },
    { url: 1 },
    { url: "https://a.test/a", name: {} },
  ];
  expect(readAttachmentRefs([...bad, ...good])).toEqual(good);
  // An object with index keys is no array, so it yields an empty list.
  expect(readAttachmentRefs({ 0: good[0] })).toEqual([]);
});
