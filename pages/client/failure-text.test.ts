import { expect, test } from "vitest";
import { createPageI18n } from "#/texts/page-texts";
import { failureText } from "./failure-text";

test("people read what the service says, and nothing of the protocol", async () => {
  const { t } = await createPageI18n("en");
  const error = new Error("JSON-RPC Error -32000: The assistant is busy");
  expect(failureText(error, t)).toBe("The assistant is busy");
});
