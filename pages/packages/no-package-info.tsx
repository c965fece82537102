import { shownName } from "#/base/shown-name";
import { failureText } from "#/pages/client/failure-text";
import { mayPass } from "#/pages/client/request";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";

interface NoPackageInfoProps {
  /** Of the package, or of a block of it. */
  readonly name: string;
  /** Why the registry could not be asked, if it couldn't. */
  readonly failure: unknown;
  readonly onRetry: () => void;
}

/** Stands where one would read about a package. */
export function NoPackageInfo({ name, failure, onRetry }: NoPackageInfoProps) {
  const t = useTranslate();
  return (
    <EmptyState
      title={shownName(name)}
      action={
        <Button icon="i-hugeicons:refresh" onClick={onRetry}>
          {t("refresh")}
        </Button>
      }
    >
      {mayPass(failure) ? failureText(failure, t) : t("packageStore.noPackageInfo")}
    </EmptyState>
  );
}
