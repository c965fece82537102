import { useEffect, useState } from "react";
import { every } from "#/base/every";
import type { HostServices } from "#/pages/client/host-services";

type Updates = HostServices["updates"];

/** The program may stay open for weeks. */
const lookEveryMs = 60 * 60 * 1000;

/** Gets a new version as soon as there is one, and tells when it waits for a restart. */
export function useReadyUpdate(updates: Updates | undefined): boolean {
  const [isReady, setIsReady] = useState(false);
  useEffect(() => {
    if (!updates) return undefined;
    const stop = updates.serverEvents.on("statusChanged", ({ status }) => {
      // Of two versions only the newer one can be installed, once it is here. A look or a failure takes nothing away.
      if (!["idle", "checking", "error"].includes(status)) setIsReady(status === "downloaded");
    });
    const look = () =>
      downloadNewVersion(updates).catch((error: unknown) => {
        console.warn("Auto update check failed:", error);
      });
    void look();
    const stopLooking = every(lookEveryMs, () => void look());
    return () => {
      stopLooking();
      stop();
    };
  }, [updates]);
  return isReady;
}

async function downloadNewVersion(updates: Updates): Promise<void> {
  const { hasUpdate } = await updates.checkForUpdate("app_start");
  if (hasUpdate) await updates.downloadUpdate("app_start");
}
