/*
 * Opens the installer that suits the visitor's system in a new tab. The platform and the addresses
 * are looked up at the click, not when the button renders.
 */
import { deployment } from "#/pages/client/deployment";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";

export function DownloadDesktopAppButton() {
  const t = useTranslate();
  return (
    <IconButton
      icon="i-hugeicons:download-04"
      label={t("chatWeb.downloadDesktopApp")}
      onClick={() => openInNewTab(desktopDownloadLink(navigator.platform))}
    >
      {t("chatWeb.downloadDesktopApp")}
    </IconButton>
  );
}

/** The installer for a system, or where there is none the product's own page. */
function desktopDownloadLink(platform: string): string {
  const { downloadURL, productSiteURL } = deployment();
  // Matches a part of the name in any case: "MacIntel" gets the arm64 build and "Win32" the x64
  // one, while "Linux x86_64" matches neither and falls through to the product's page.
  if (/mac/i.test(platform)) return `${downloadURL}/zavik-ai/darwin/arm64`;
  if (/win/i.test(platform)) return `${downloadURL}/zavik-ai/win32/x64`;
  return productSiteURL;
}
