/*
 * Each row builds a matcher from a single pattern and checks its verdict on one address, near
 * misses included, such as a domain that merely ends in the same letters.
 */
import { expect, test } from "vitest";
import { addressMatcher } from "./address-patterns";

test.each([
  ["https://*.maker.test/*", "https://files.maker.test/a.png?b=/c", true],
  ["https://*.maker.test/*", "https://maker.test/", true],
  ["https://*.maker.test/*", "https://notmaker.test/", false],
  ["https://*.maker.test/*", "https://stranger.test/.maker.test/", false],
  ["*://maker.test/v1/*", "wss://maker.test/v1/socket", true],
  ["*://maker.test/v1/*", "https://maker.test/v2/", false],
  ["http://*/*", "http://127.0.0.1:27400/", true],
])("%s and %s: %s", (pattern, url, fits) => expect(addressMatcher([pattern])(url)).toBe(fits));
