import { shownLine } from "#/base/foreign-text/shown-line";
import { failureText } from "#/pages/client/failure-text";
import { mayPass } from "#/pages/client/request";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";

interface NoPackageInfoProps {
  /** Of the package. */
  readonly name: string;
  /** Of the block in it that one would read about. */
  readonly blockName?: string;
  /** Why the registry could not be asked, if it couldn't. */
  readonly failure: unknown;
  readonly onRetry: () => void;
}

/** Stands where one would read about a package. */
export function NoPackageInfo({ name, blockName, failure, onRetry }: NoPackageInfoProps) {
  const t = useTranslate();
  const errorMessage = mayPass(failure) ? failureText(failure, t) : t("packageStore.noPackageInfo");
  return (
    <EmptyState
      title={blockName ? t("packageStore.errorLoadingBlock", { blockName, errorMessage }) : shownLine(name)}
      action={
        <Button icon="i-hugeicons:refresh" onClick={onRetry}>
          {t("refresh")}
        </Button>
      }
    >
      {!blockName && errorMessage}
    </EmptyState>
  );
}
