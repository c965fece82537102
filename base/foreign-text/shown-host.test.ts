/*
 * Checks that a port stays with its host, and that a host of 51 letters keeps its last 32 behind
 * the "…", where its owner stands.
 */
import { expect, test } from "vitest";
import { shownHost } from "./shown-host";

test.each([
  ["https://fonts.example:8080/a", "fonts.example:8080"],
  ["https://files.zavik.ai.sign-in.of-your-account.evil.example/a", "…-in.of-your-account.evil.example"],
])("of the host in %s one sees %s", (address, shown) => {
  expect(shownHost(address)).toBe(shown);
});
