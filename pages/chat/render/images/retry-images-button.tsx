/*
 * Draws a button that hands the id of the user's message to retryImages from the message context.
 * It follows isRunning$ and is disabled while that is true, so a click can't ask for another try
 * during a run.
 */
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useMessageContext } from "../message-context";

/** Asks once more for what a message wanted to have drawn. */
export function RetryImagesButton({ userMessageId }: { readonly userMessageId: string }) {
  const t = useTranslate();
  const { isRunning$, retryImages } = useMessageContext();
  const isRunning = useValue(isRunning$);
  return (
    <Button
      small
      icon="i-hugeicons:refresh"
      data-testid="connector-image-retry-button"
      disabled={isRunning}
      onClick={() => retryImages(userMessageId)}
    >
      {t("chat.connectorAsyncAction.retryImageGeneration")}
    </Button>
  );
}
