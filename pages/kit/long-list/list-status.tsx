import type { ReactNode } from "react";
import type { PagedListState } from "#/base/paged-list";
import { ConnectionError } from "#/pages/client/connection-error";
import { failureText } from "#/pages/client/failure-text";
import { Button } from "../button";
import { LoadFailure } from "../load-failure";
import { Note } from "../note";
import { Skeleton } from "../skeleton";
import { useOnlineRetry } from "../use-online-retry";
import { useTranslate } from "../use-translate";
import styles from "./list-status.module.css";

/** Where the rows of a list come from: a `PagedList`, or what behaves like one. */
export interface ListSource {
  readonly state: PagedListState;
  readonly reload: () => unknown;
  readonly loadMore: () => unknown;
  /** Says what can't be loaded, before the reason. */
  readonly failedTitle?: string;
  /** The words on the button that loads it again, in place of "Retry". */
  readonly reloadLabel?: string;
}

interface ListStatusProps {
  readonly source: ListSource;
  readonly isEmpty: boolean;
  /** Says why there is nothing, and what one can do. */
  readonly children: ReactNode;
}

/**
 * What one sees of a list besides its rows: that they load, why they don't, or that there are none. A list that was cut off
 * goes on by itself.
 */
export function ListStatus({ source, isEmpty, children }: ListStatusProps) {
  const { state, reload, loadMore, failedTitle, reloadLabel } = source;
  const t = useTranslate();
  const failure = state.kind === "failed" || state.kind === "ready" ? state.error : undefined;
  const retry = state.kind === "failed" ? reload : loadMore;
  useOnlineRetry(failure instanceof ConnectionError, retry);

  if (failure !== undefined) {
    return isEmpty ? (
      <div role="alert" className={styles.whole}>
        <LoadFailure title={failedTitle} error={failure} action={reloadLabel} onRetry={retry} />
      </div>
    ) : (
      <div className={styles.after}>
        <Note
          tone="danger"
          title={failedTitle}
          action={
            <Button small icon="i-hugeicons:refresh" onClick={retry}>
              {reloadLabel ?? t("retry")}
            </Button>
          }
        >
          {failureText(failure, t)}
        </Note>
      </div>
    );
  }
  if (state.kind === "ready")
    return isEmpty && !state.hasMore && <div className={styles.whole}>{children}</div>;
  if (state.kind === "loading" && !isEmpty) return null;
  return (
    <div className={styles.after}>
      <Skeleton lines={isEmpty ? 8 : 1} />
    </div>
  );
}
