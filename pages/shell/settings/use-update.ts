/*
 * Keeps what the host tells about updates and what the user has asked for in one view, and offers
 * `goOn` as the single next step. Both the host's events and its first answer pass through
 * `withStatus`, which also decides when a request has ended. A call that fails is turned into an
 * "error" status, so it takes the same path.
 */
import { useEffect, useState } from "react";
import { errorMessageOf } from "#/base/error-message";
import type { AppVersionInfo, OfferedUpdate, UpdateStatus } from "#/contracts/host/updates";
import type { HostServices } from "#/pages/client/host-services";
import { confirmLeaving } from "#/pages/kit/confirm-leaving";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { updateErrorTitle } from "./update-texts";

interface UpdateView {
  readonly app?: AppVersionInfo;
  /** As the host tells it. */
  readonly update: UpdateStatus;
  /**
   * The last version offered, which outlives the status that brought it.
   */
  readonly release?: OfferedUpdate;
  /** What the user has asked for, until it has ended. */
  readonly asked?: "restart" | "other";
}

/** The state of the program's updates, and the step that the user can take next. */
export function useUpdate(updates: HostServices["updates"]) {
  const t = useTranslate();
  const [view, setView] = useState<UpdateView>({ update: { status: "idle" } });

  useEffect(() => {
    let isShown = true;
    const stop = updates.serverEvents.on("statusChanged", (status) =>
      setView((former) => withStatus(former, status)),
    );
    updates.getUpdateState().then(
      ({ currentVersion: app, status, update }) => {
        // The answer can arrive after the view has gone or the service has changed, and is dropped
        // then.
        if (!isShown) return;
        const release = update?.hasUpdate ? update : undefined;
        // The status is applied last, so "available" can still replace this release and
        // "not-available" remove it.
        setView((former) => withStatus({ ...former, app, release }, status));
      },
      (error: unknown) => console.error("[PageSettings] Failed to load update state:", error),
    );
    return () => {
      isShown = false;
      stop();
    };
  }, [updates]);

  async function goOn(): Promise<void> {
    const { status } = view.update;
    if (view.app?.isPackaged === false) return toast.info(t("settings.aboutNotInstalled"));
    const isRestart = status === "downloaded";
    // Asked before the view changes, so that a refusal leaves the button as it was.
    if (isRestart && !(await confirmLeaving(t("settings.aboutRestartUpdate"), t))) return;
    setView({ ...view, asked: isRestart ? "restart" : "other" });
    try {
      // The program ends now, or another view has asked for that already.
      if (isRestart) await updates.quitAndInstall();
      else if (status === "available") await updates.downloadUpdate();
      else if (!(await updates.checkForUpdate()).hasUpdate) toast.info(t("settings.aboutLatest"));
      // Built on the former view, because the host may have reported new statuses during the wait;
      // only the request is cleared.
      setView((former) => ({ ...former, asked: undefined }));
    } catch (failure) {
      const error = errorMessageOf(failure);
      setView((former) => withStatus(former, { status: "error", error }));
      toast.error(t(updateErrorTitle(error)));
    }
  }

  return { ...view, goOn };
}

/**
 * A download that was asked for passes through "downloading" with the request kept, while
 * "not-available" and "error" end it at once.
 */
function withStatus(former: UpdateView, update: UpdateStatus): UpdateView {
  switch (update.status) {
    case "available":
    case "downloaded":
      return { ...former, update, release: update };
    case "not-available":
      return { ...former, update, release: undefined, asked: undefined };
    case "error":
      return { ...former, update, asked: undefined };
    case "idle":
    case "checking":
    case "downloading":
      return { ...former, update };
  }
}
