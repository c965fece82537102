/*
 * Gets the first picture on screen before anything waits, then takes one of two paths, depending
 * on whether `hostServices` exists. With a host, the page sets its endpoints, keeps drafts and
 * ends in the desktop root; without one, it follows sign-outs, guards the opened page and ends in
 * the lazy application. Both paths meet at the awaited texts, after which the same React root is
 * rendered a second time.
 */
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { observe } from "#/base/cell";
import { keepDrafts } from "#/pages/shell/sign-in/kept-drafts";
import { checkPageOnReturn } from "#/pages/shell/sign-in/page-owner";
import { syncHostLook } from "#/pages/shell/sync-host-look";
import { setBackendEndpoints } from "./client/endpoints";
import { hostServices } from "./client/host-services";
import { i18nReady } from "./client/i18n-ready";
import { appTheme } from "./client/theme-service";
import { showTheme } from "./kit/theme/show-theme";
import { drawUnknownLetters } from "./kit/theme/unknown-letters/draw-unknown-letters";
import { I18nProvider } from "./kit/use-translate";
import { DesktopRoot } from "./shell/desktop-root";
import { guardOpenedPage } from "./shell/guard-opened-page";
import { keepPlaces } from "./shell/keep-places";
import { LazyApplication } from "./shell/lazy-application";
import { DesktopSignin } from "./shell/sign-in/desktop-signin";
import {
  closeSignInTab,
  followSignOuts,
  signInBeside,
  signOutOfWeb,
  startWebLogin,
} from "./shell/sign-in/web-signin";
import { StartPage } from "./shell/start-page";

showTheme(appTheme);
void drawUnknownLetters();
keepPlaces();
const root = createRoot(document.getElementById("root")!);
flushSync(() => root.render(<StartPage />)); // the window's first picture, whatever the rest waits for
checkPageOnReturn();
closeSignInTab();
if (hostServices) {
  setBackendEndpoints(false); // whatever the pages were built for
  keepDrafts();
} else {
  followSignOuts();
  guardOpenedPage(location);
}
// It asks the host who is there while the texts load.
const desktop = hostServices && { services: hostServices, signin: new DesktopSignin(hostServices) };
/**
 * The module stops here until the texts are there. All that stands above has run by then, so the
 * start page fills the wait.
 */
const i18n = await i18nReady;
observe(i18n.lang$, (language) => (document.documentElement.lang = language));
if (hostServices) syncHostLook(hostServices, i18n);

// The same root again, so this takes the place of the start page.
root.render(
  <I18nProvider i18n={i18n}>
    {desktop ? (
      <DesktopRoot {...desktop} />
    ) : (
      <LazyApplication startLogin={startWebLogin} signInAgain={signInBeside} onSignout={signOutOfWeb} />
    )}
  </I18nProvider>,
);
