import { failureText } from "#/pages/client/failure-text";
import { Button } from "./button";
import { EmptyState } from "./empty-state";
import { useTranslate } from "./use-translate";

interface LoadFailureProps {
  readonly error: unknown;
  readonly onRetry: () => unknown;
}

/** Says why something isn't there, in its place, and lets one try again. */
export function LoadFailure({ error, onRetry }: LoadFailureProps) {
  const t = useTranslate();
  return (
    <EmptyState
      icon="i-hugeicons:alert-02"
      title={failureText(error, t)}
      action={
        <Button icon="i-hugeicons:refresh" onClick={onRetry}>
          {t("retry")}
        </Button>
      }
    />
  );
}
