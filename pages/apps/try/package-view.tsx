/*
 * Shows one package when its info is there, and otherwise a skeleton or an empty state with a
 * button to try again. The info is asked for by name and then feeds the head, the tabs of blocks
 * and the README. Which block and task are shown is not kept here: both come from the caller and
 * go on to the tabs, along with the callback that changes them.
 */
import { type ReactNode, useRef } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { failureText } from "#/pages/client/failure-text";
import { mayPass } from "#/pages/client/request";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { PackageReadme } from "#/pages/packages/package-readme";
import { usePackageInfo } from "#/pages/packages/use-package-info";
import { BlockTabs } from "./block-tabs";
import { PackageHead } from "./package-head";
import styles from "./try-page.module.css";

export interface ShownBlock {
  /** Empty for the package's first block. */
  readonly blockName: string;
  /** The task whose result is shown, if any. */
  readonly taskId: string;
  /**
   * Without a task ID the page's handler drops the former task from the address, so the block
   * shows without a result.
   */
  readonly onShowBlock: (blockName: string, taskId?: string) => void;
}

interface PackageViewProps extends ShownBlock {
  readonly packageName: string;
  /** The way to earlier tasks. */
  readonly history: ReactNode;
}

/** A package: its blocks, to try them, and what its author tells of it. */
export function PackageView({ packageName, history, ...shown }: PackageViewProps) {
  const t = useTranslate();
  const { info, failure, isLoading, retry } = usePackageInfo(packageName);
  // Lets the button in the head scroll to the README further down, which is part of the same
  // scroller.
  const readme = useRef<HTMLElement>(null);
  // Info comes before the other two: once it is there the package is shown, whatever isLoading and
  // failure say.
  if (!info) {
    // A failure that may pass is told in its own words, any other as a package that was not found;
    // both can be retried. The page gives false for the history when its button stands in the top
    // bar, and then the corner is left out.
    return (
      <div className={styles.nothing}>
        {isLoading ? (
          <div className={styles.detail}>
            <Skeleton lines={10} />
          </div>
        ) : (
          <EmptyState
            icon="i-hugeicons:package"
            title={mayPass(failure) ? failureText(failure, t) : t("try.notFoundPackage")}
            action={
              <Button icon="i-hugeicons:refresh" onClick={retry}>
                {t("retry")}
              </Button>
            }
          >
            {shownLine(packageName)}
          </EmptyState>
        )}
        {history && <div className={styles.corner}>{history}</div>}
      </div>
    );
  }
  // The localized README is chosen with || and not ??, so an empty address falls back to the
  // general one as well.
  return (
    <div className={styles.scroller}>
      <div className={styles.detail}>
        <PackageHead info={info} onShowReadme={() => readme.current?.scrollIntoView({ behavior: "smooth" })}>
          {history}
        </PackageHead>
        <BlockTabs info={info} {...shown} />
        <section ref={readme} className={styles.readme} aria-label="README">
          <PackageReadme url={info.readmeLocalizedUrl || info.readmeUrl} />
        </section>
      </div>
    </div>
  );
}
