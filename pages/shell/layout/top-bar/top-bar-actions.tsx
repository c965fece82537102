import { isDesktopApp } from "#/pages/client/desktop";
import type { HostServices } from "#/pages/client/host-services";
import { CreditBalanceChip } from "./credit-balance-chip";
import { DownloadDesktopAppButton } from "./download-desktop-app-button";
import { DownloadMobileAppButton } from "./download-mobile-app-button";
import { UpdateReadyButton } from "./update-ready-button";

interface TopBarActionsProps {
  readonly isLoggedIn: boolean;
  /** Present when a new version waits for a restart. */
  readonly readyUpdate: HostServices["updates"] | undefined;
}

/** What the pages of the chat show at the right of their top bars. */
export function TopBarActions({ isLoggedIn, readyUpdate }: TopBarActionsProps) {
  return (
    <>
      {readyUpdate && <UpdateReadyButton updateService={readyUpdate} />}
      {(isLoggedIn || !isDesktopApp) && <DownloadMobileAppButton />}
      {!isDesktopApp && <DownloadDesktopAppButton />}
      {isLoggedIn && <CreditBalanceChip />}
    </>
  );
}
