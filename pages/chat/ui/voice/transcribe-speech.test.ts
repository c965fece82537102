/*
 * Checks how answers of the speech service become a transcript or the key of a message, with
 * `fetch` replaced by a fixed answer. Failures pass through both functions, the one that throws
 * and the one that picks the message.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { speechFailureText, transcribeSpeech } from "./transcribe-speech";

// The body names 401 and 413 in its message, so the row for 500 passes only if the status decides
// and not the wording. The row for 200 fails because its text is blank once trimmed.
test.each([
  { status: 401, text: "chat.sender.voice-error-auth" },
  { status: 402, text: "errorMessage.paymentRequired" },
  { status: 403, text: "chat.sender.voice-error-auth" },
  { status: 413, text: "chat.sender.voice-error-too-large" },
  { status: 429, text: "chat.sender.voice-error-rate-limit" },
  { status: 500, text: "chat.sender.voice-error-generic" },
  { status: 200, text: "chat.sender.voice-error-empty" },
])("when a clip gets the answer $status without words, people read $text", async ({ status, text }) => {
  const restore = replaceDeployment({ speechProxyURL: "https://speech.test" });
  const body = JSON.stringify({ result: { text: " " }, message: "no 401 or 413" });
  vi.spyOn(globalThis, "fetch").mockResolvedValue(new Response(body, { status }));
  const failure = await transcribeSpeech(new Blob(["clip"]), new AbortController().signal).catch(
    (error: unknown) => error,
  );
  expect(speechFailureText(failure)).toBe(text);
  restore();
});

test("a clip that is answered with a whole library leaves the message one that can be edited", async () => {
  onTestFinished(replaceDeployment({ speechProxyURL: "https://speech.test" }));
  // Makes 2,000,000 characters, twice the bound that is checked below.
  const body = JSON.stringify({ result: { text: "word ".repeat(400_000) } });
  vi.spyOn(globalThis, "fetch").mockResolvedValue(new Response(body));
  const text = await transcribeSpeech(new Blob(["clip"]), new AbortController().signal);
  expect(text.length).toBeLessThan(1_000_000);
});
