/*
 * Checks that a long picture in an address is read back whole, however its base64 is written.
 */
import { expect, test } from "vitest";
import { encodeBase64 } from "#/base/base64";
import { readLongData } from "./data-picture";

/**
 * 900,000 bytes become 1,200,000 letters, more than the 1,000,000 decoded at once, so two pieces
 * must join.
 */
const base64 = encodeBase64(Uint8Array.from({ length: 900_000 }, (_, index) => (index * 7919) >> 3));

test.each([
  ["in one line", base64],
  ["in short lines, as many programs write it", base64.replaceAll(/.{76}/g, "$&\n")],
  ["with its signs encoded", encodeURIComponent(base64)],
])("reads a long picture that an address holds %s", async (_, content) => {
  const picture = await readLongData(`data:image/png;base64,${content}`);
  expect(picture.type).toBe("image/png");
  expect(encodeBase64(await picture.bytes()) === base64).toBe(true);
});
