import { expect, test } from "vitest";
import { createPageI18n } from "#/texts/page-texts";
import { failureText } from "./failure-text";

const noConnection = "There is no connection to the service. Check your network and try again.";

test.each([
  [new Error("JSON-RPC Error -32000: The assistant is busy"), "The assistant is busy"],
  [
    new Error("JSON-RPC Error -32000: Payment required: insufficient balance"),
    "Your account balance is insufficient. Please recharge and try again.",
  ],
  [new TypeError("Failed to fetch dynamically imported module: https://x.test/agents-a1b2.js"), noConnection],
  [new TypeError("network error"), noConnection],
  [new TypeError("terminated"), noConnection],
  [new Error('<?xml version="1.0"?><Error><Code>NoSuchKey</Code></Error>'), "The service could not do this."],
  [new TypeError("x is not a function"), "x is not a function"],
])("people read what the service says, and nothing of the protocol: %s", async (error, text) => {
  const { t } = await createPageI18n("en");
  expect(failureText(error, t)).toBe(text);
});
