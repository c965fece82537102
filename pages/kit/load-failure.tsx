import { ConnectionError } from "#/pages/client/connection-error";
import { failureText } from "#/pages/client/failure-text";
import { Button } from "./button";
import { EmptyState } from "./empty-state";
import { useTranslate } from "./use-translate";

interface LoadFailureProps {
  /** Says what can't be loaded. Without it the reason stands alone. */
  readonly title?: string | undefined;
  readonly error: unknown;
  /** The words on the button, in place of "Retry". */
  readonly action?: string | undefined;
  readonly onRetry: () => unknown;
}

/** Says why something isn't there, in its place, and lets one try again. */
export function LoadFailure({ title, error, action, onRetry }: LoadFailureProps) {
  const t = useTranslate();
  const reason = failureText(error, t);
  return (
    <EmptyState
      icon={error instanceof ConnectionError ? "i-hugeicons:wifi-off-01" : "i-hugeicons:alert-02"}
      title={title ?? reason}
      action={
        <Button icon="i-hugeicons:refresh" onClick={onRetry}>
          {action ?? t("retry")}
        </Button>
      }
    >
      {title && reason}
    </EmptyState>
  );
}
