/*
 * Chooses between two answers to a failed route. A missing profile counts as a lost connection and
 * is retried by revalidating, which runs the route's loaders again; once they succeed, the router
 * shows the page in place of this element. Any other error is shown with its text and a plain link
 * that loads the document anew.
 */
import { useEffect } from "react";
import { useRevalidator, useRouteError } from "react-router";
import { every } from "#/base/every";
import { toText } from "#/base/read-options";
import { failureText } from "#/pages/client/failure-text";
import { routes } from "#/pages/client/routes";
import { ProfileUnavailableError } from "#/pages/client/user-profile";
import { Button } from "#/pages/kit/button";
import { useOnlineRetry } from "#/pages/kit/use-online-retry";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import routeError from "#/texts/source/tables/route-error";
import { tableTranslate } from "#/texts/table-translate";
import { CannotConnectPage } from "./cannot-connect-page";
import { MessagePage } from "./message-page";
import styles from "./route-error-boundary.module.css";

/**
 * In milliseconds, so 15 seconds lie between two tries.
 */
const retryEveryMs = 15_000;

/** Stands in the place of a page that has failed. */
export function RouteErrorBoundary() {
  const t = tableTranslate(routeError, useLanguage());
  const translate = useTranslate();
  const error = useRouteError();
  // The waiting is a component of its own, so its timer and listener exist only for this error and
  // end when the boundary goes.
  if (error instanceof ProfileUnavailableError) return <WaitForConnection />;
  return (
    <MessagePage
      icon="i-hugeicons:alert-circle"
      title={t("heading")}
      // Loaded anew, and not at the page that has failed.
      action={<a href={routes.chat}>{t("refreshPage")}</a>}
    >
      <pre className={styles.error}>
        {error instanceof Error ? failureText(error, translate) : toText(error)}
      </pre>
    </MessagePage>
  );
}

/** Tries again by itself, at once when the network returns. */
function WaitForConnection() {
  const t = useTranslate();
  const { revalidate, state } = useRevalidator();
  // What `every` returns is handed to React as the cleanup, which ends the timer on unmount.
  useEffect(() => every(retryEveryMs, () => void revalidate()), [revalidate]);
  useOnlineRetry(true, () => void revalidate());
  return (
    <CannotConnectPage
      action={
        <Button busy={state === "loading"} onClick={() => void revalidate()}>
          {t("packageStore.retry")}
        </Button>
      }
    />
  );
}
