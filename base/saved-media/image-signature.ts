/** How many of a file's first bytes tell what kind of image it is. */
export const signatureLength = 512;

type ImageExtension = "png" | "jpeg" | "webp" | "gif" | "bmp" | "tiff" | "ico" | "avif" | "heic" | "svg";

/* oxlint-disable no-control-regex */
/** What the first bytes look like, with one character a byte. */
const signatures: readonly (readonly [ImageExtension, RegExp])[] = [
  ["png", /^\x89PNG\r\n\x1a\n/],
  ["jpeg", /^\xff\xd8\xff/],
  ["webp", /^RIFF[^]{4}WEBP/],
  ["gif", /^GIF8[79]a/],
  // Many a text begins with these letters too, but none has the zeros in the size of the header.
  ["bmp", /^BM[^]{13}\0\0\0/],
  ["tiff", /^(II\*\0|MM\0\*)/],
  ["ico", /^\0\0\x01\0/],
  // The brand of the file and those that it is compatible with.
  ["avif", /^[^]{4}ftyp(?:[^]{4}){0,14}avi[fs]/],
  ["heic", /^[^]{4}ftyp(?:[^]{4}){0,14}he[iv][cx]/],
  ["svg", /^(\xef\xbb\xbf)?\s*(<svg|<\?xml[^]*<svg)/i],
];

/** The note in a photograph that tells how it was held, in both orders of bytes. 1 stands for upright. */
const turnNote = /^\xff\xd8[^]*(\x01\x12\0\x03\0\0\0\x01\0[\x02-\x08]|\x12\x01\x03\0\x01\0\0\0[\x02-\x08]\0)/;
/* oxlint-enable no-control-regex */

/** The kind of image that begins with these bytes, whatever its name and its server say. */
export function sniffImageExtension(bytes: Uint8Array): ImageExtension | undefined {
  const text = beginningOf(bytes);
  return signatures.find(([, signature]) => signature.test(text))?.[0];
}

/** Tells whether a photograph lies on its side, or is mirrored, until it is turned as it says. */
export function isTurnedPhoto(bytes: Uint8Array): boolean {
  return turnNote.test(beginningOf(bytes));
}

const beginningOf = (bytes: Uint8Array) => String.fromCharCode(...bytes.subarray(0, signatureLength));
