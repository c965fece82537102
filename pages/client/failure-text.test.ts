/*
 * Checks the English text that `failureText` picks for errors of the protocol, the browser and the
 * system. Texts are compared whole, so rewording one of them breaks its rows too.
 */
import { expect, test } from "vitest";
import { createPageI18n } from "#/texts/page-texts";
import { failureText } from "./failure-text";

const noConnection = "There is no connection to the service. Check your network and try again.";
const programFault = "Something went wrong in the application. Try again, or refresh the page.";

// Some rows guard the order of the checks. ENOSPC also fits the general pattern for system errors,
// so the full disk must be tested first, while EACCES falls through to the program fault. A
// TypeError counts as a lost connection only by its words: "terminated" does, "n.map is not a
// function" doesn't. The XML answer starts with "<", so the general refusal replaces it.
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
  [new Error("Unable to preload CSS for http://x.test/agents-a1b2.css"), noConnection],
  [new TypeError("n.map is not a function"), programFault],
  [new DOMException("Failed to execute 'drawImage'", "InvalidStateError"), programFault],
  [new Error("EACCES: permission denied, open '/root/x'"), programFault],
  [
    new Error("ENOSPC: no space left on device, write"),
    "There is no space left on this machine. Free some and try again.",
  ],
  [new Error("There is no agent on the clipboard"), "There is no agent on the clipboard"],
])("people read what the service says, and nothing of the protocol: %s", async (error, text) => {
  const { t } = await createPageI18n("en");
  expect(failureText(error, t)).toBe(text);
});
