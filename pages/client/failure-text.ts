import { errorMessageOf } from "#/base/error-message";
import { impossibleHere } from "#/contracts/host/host-actions";
import type { PageTextKey, PageTranslate } from "#/texts/page-texts";
import { ConnectionError } from "./connection-error";
import { NoRoomError } from "./no-room-error";
import { detectPaymentRequired } from "./payment-required";
import { RequestError } from "./request-error";
import { UnreadableFileError } from "./uploads/require-readable";

const textsByStatus = new Map<number | undefined, PageTextKey>([
  [401, "errorMessage.signedOut"],
  [403, "errorMessage.notAllowed"],
  [404, "errorMessage.notFound"],
  [429, "errorMessage.tooManyRequests"],
]);

/** What the chat's connection puts before the service's own words. */
const protocolWords = /^JSON-RPC Error -?\d+: /;

/** So browsers and the host begin to tell that a file, or a part of the program, hasn't come or broke off. */
const networkWords =
  /^(failed to fetch|fetch failed|terminated|load failed|network ?error|importing a module|error loading dynamically)/i;

/** So the loader of the program's parts says that a style hasn't come. */
const lostStyle = /^unable to preload css/i;

/** Errors that the language, the browser and the system make. Their words are for the log. */
const programErrors = /^(Type|Range|Reference|Syntax|URI|Eval)Error$/;
const systemWords = /^E[A-Z]{3,}: /;
const fullWords = /^ENOSPC|^QuotaExceededError/;

/**
 * What to tell people about a failure of any origin. The error's own message is for the log. Who knows why a service
 * mostly refuses gives the text for when it doesn't say so itself.
 */
export function failureText(
  error: unknown,
  t: PageTranslate,
  refused: PageTextKey = "errorMessage.refused",
): string {
  const { name = "", message = "" } = error instanceof Error ? error : {};
  if (name === impossibleHere) return t("errorMessage.impossibleHere");
  const isCutOff = (name === "TypeError" && networkWords.test(message)) || lostStyle.test(message);
  if (isCutOff || error instanceof ConnectionError) return t("errorMessage.noConnection");
  if (error instanceof UnreadableFileError) return t("errorMessage.unreadableFile");
  if (error instanceof NoRoomError) return t("errorMessage.noRoom");
  if (detectPaymentRequired(error)) return t("errorMessage.paymentRequired");
  if (fullWords.test(message) || fullWords.test(name)) return t("errorMessage.diskFull");
  if (error instanceof DOMException || programErrors.test(name) || systemWords.test(message)) {
    return t("errorMessage.programFault");
  }
  if (!(error instanceof RequestError)) {
    const words = errorMessageOf(error).replace(protocolWords, "");
    // Stores of files answer with a document, or with nothing.
    return /^\s*(<|$)/.test(words) ? t(refused) : words;
  }
  if (error.explanation) return error.explanation;
  return t(textsByStatus.get(error.status) ?? (error.mayPass ? "errorMessage.serviceFailed" : refused));
}

/** The text for a failure of one kind, unless this could never have been done: that goes before any other reason. */
export const failureOf = (error: unknown, otherwise: string, t: PageTranslate): string =>
  (error instanceof Error && error.name === impossibleHere) || error instanceof NoRoomError
    ? failureText(error, t)
    : otherwise;
