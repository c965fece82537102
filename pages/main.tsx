import { createRoot } from "react-dom/client";
import { observe } from "#/base/cell";
import { setBackendEndpoints } from "./client/endpoints";
import { hostServices } from "./client/host-services";
import { i18nReady } from "./client/i18n-ready";
import { appTheme } from "./client/theme-service";
import { showTheme } from "./kit/theme/show-theme";
import { I18nProvider } from "./kit/use-translate";
import { DesktopRoot } from "./shell/desktop-root";
import { dressHost } from "./shell/dress-host";
import { LazyApplication } from "./shell/lazy-application";
import { checkPageOnReturn } from "./shell/sign-in/begin-anew";
import { DesktopSignin } from "./shell/sign-in/desktop-signin";
import { signOutOfWeb, startWebLogin } from "./shell/sign-in/web-signin";

showTheme(appTheme);
checkPageOnReturn();
if (hostServices) setBackendEndpoints(false); // whatever the pages were built for
// It asks the host who is there while the texts load.
const desktop = hostServices && { services: hostServices, signin: new DesktopSignin(hostServices) };
const i18n = await i18nReady;
observe(i18n.lang$, (language) => (document.documentElement.lang = language));
if (hostServices) dressHost(hostServices, i18n);

createRoot(document.getElementById("root")!).render(
  <I18nProvider i18n={i18n}>
    {desktop ? (
      <DesktopRoot {...desktop} />
    ) : (
      <LazyApplication startLogin={startWebLogin} onSignout={signOutOfWeb} />
    )}
  </I18nProvider>,
);
