/*
 * Sorts sample error texts with classifyChatError and checks the kind, the whole text kept for
 * diagnostics, and when the error's own words are shown.
 */
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import { classifyChatError } from "./chat-error";

// Some rows fit several rules and pin their order: "504 Gateway Timeout" has phrases of both
// timeout and provider_unavailable, and the earlier rule wins. A row without a third item expects
// no descriptionText.
test.each([
  ["CHAT_COMPLETION_PAYMENT_REQUIRED: add credits", "payment_required"],
  ["HTTP 402: unauthorized", "payment_required"],
  ["CHAT_COMPLETION_TIMEOUT: no answer", "timeout"],
  ["504 Gateway Timeout", "timeout"],
  ["<400> DATAINSPECTIONFAILED", "content_policy"],
  ["CHAT_COMPLETION_INTERRUPTED: retry", "connection_interrupted"],
  ["Too many requests", "rate_limited"],
  ["HTTP 401", "auth_required"],
  ["Access denied", "permission_denied"],
  ["502 Bad Gateway", "provider_unavailable"],
  ["CHAT_COMPLETION_FAILED: boom\nat line 1", "unknown", "boom\nat line 1"],
  [" boom ", "unknown", "boom"],
  ["CHAT_COMPLETION_FAILED: JSON-RPC Error -32000: The model is gone", "unknown", "The model is gone"],
  ['Request failed with status 400: {"error":"No such model","code":"X"}', "unknown", "No such model"],
  ['The model is busy: {"code":"E1"}', "unknown", "The model is busy"],
  ["No [tool] fits", "unknown", "No [tool] fits"],
  ["Request failed with status 503: <html><h1>503 Service Temporarily Unavailable</h1>", "unknown"],
  ['{"errors":[{"path":"a"}]}', "unknown"],
])("%j is %s", (errorText, kind, descriptionText?: string) => {
  const error = classifyChatError(errorText);
  expect(error).toMatchObject({ kind, diagnostics: errorText.trim() });
  expect(error.descriptionText).toBe(descriptionText);
});

test("blanks without end in an error hold nothing up", () => {
  // The "{}" after the colon leads into the branch that cuts trailing blanks. A pattern that tried
  // anew from each of the 100,000 blanks in the middle would take quadratic time.
  const words = `A${" ".repeat(100_000)}B`;
  const workedMs = countWork();
  expect(classifyChatError(`${words}: {}`).descriptionText).toBe(words);
  expect(workedMs()).toBeLessThan(1500);
});
