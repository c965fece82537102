/*
 * Sends a clip as base64 within JSON to the speech service and reads the transcript out of the
 * answer. Failures are thrown, and `speechFailureText` later turns what was thrown into the key of
 * a message. It looks for an empty transcript first, then for the status of a failed request.
 */
import { encodeBase64 } from "#/base/base64";
import { offeredText } from "#/base/foreign-text/offered-text";
import { fieldsOf, recordOf, textOf } from "#/base/read-fields";
import { generateUuid } from "#/base/uuid";
import { deployment } from "#/pages/client/deployment";
import { fetchJson } from "#/pages/client/request";
import { RequestError } from "#/pages/client/request-error";
import type { PageTextKey } from "#/texts/page-texts";

/**
 * A class of its own, so that a request that worked but brought no words can be told from one that
 * failed.
 */
class NothingRecognizedError extends Error {
  override readonly message = "No speech was recognized.";
}

const textsByStatus = new Map<number | undefined, PageTextKey>([
  [401, "chat.sender.voice-error-auth"],
  [402, "errorMessage.paymentRequired"],
  [403, "chat.sender.voice-error-auth"],
  [413, "chat.sender.voice-error-too-large"],
  [429, "chat.sender.voice-error-rate-limit"],
]);

/** What is said in a clip. Fails when nothing is. */
export async function transcribeSpeech(clip: Blob, signal: AbortSignal): Promise<string> {
  // Made anew for each call, so a clip that is sent again goes out under another id.
  const requestId = generateUuid();
  const data = encodeBase64(new Uint8Array(await clip.arrayBuffer()));
  const answer = await fetchJson(deployment().speechProxyURL, recordOf, {
    method: "POST",
    signal,
    headers: { "X-Api-Request-Id": requestId },
    body: JSON.stringify({
      user: { uid: requestId },
      audio: { data },
      request: { model_name: "bigmodel", enable_itn: true, enable_punc: true },
    }),
  });
  const text = textOf(fieldsOf(fieldsOf(answer)["result"])["text"])?.trim();
  if (!text) throw new NothingRecognizedError();
  return offeredText(text);
}

/** Names the text that tells people why a clip was not understood. */
export function speechFailureText(error: unknown): PageTextKey {
  if (error instanceof NothingRecognizedError) return "chat.sender.voice-error-empty";
  const status = error instanceof RequestError ? error.status : undefined;
  // Errors of another kind have no status, and the map doesn't list every status: both end in the
  // generic text, as 500 does.
  return textsByStatus.get(status) ?? "chat.sender.voice-error-generic";
}
