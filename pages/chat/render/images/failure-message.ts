import { detectPaymentRequired } from "#/pages/client/payment-required";
import type { PageTranslate } from "#/texts/page-texts";
import { isKnownConnectorImageFailure } from "../../data/conversations/messages/image-failure";

/** What to tell people of a failure. Of those that only a developer would understand, that they can try again. */
export function knownFailureMessage(errorText: string | undefined, t: PageTranslate): string | undefined {
  if (!errorText) return undefined;
  // Without credits another try fails too.
  if (detectPaymentRequired(errorText)) return t("errorMessage.paymentRequired");
  return isKnownConnectorImageFailure(errorText)
    ? t("chat.connectorAsyncAction.finalFailureMessage")
    : errorText;
}
