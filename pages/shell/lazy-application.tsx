import { type ComponentType, useEffect, useState } from "react";
import { routes } from "#/pages/client/routes";
import { fetchUserProfile } from "#/pages/client/user-profile";
import { useLanguage } from "#/pages/kit/use-translate";
import routeError from "#/texts/source/tables/route-error";
import { tableTranslate } from "#/texts/table-translate";
import { CannotConnectPage } from "./cannot-connect-page";
import type { ChatLayoutOptions } from "./layout/chat-layout";
import { StartPage } from "./start-page";

/** Loads what the sign-in can do without. The page that signs the desktop application in needs nothing of it either. */
export const loadApplication = async (): Promise<ComponentType<ChatLayoutOptions>> =>
  location.pathname === routes.launcher
    ? (await import("./launcher/app-launcher")).AppLauncher
    : (await import("./application")).Application;

/** The application once it is loaded. A `Suspense` would hold it back for another third of a second. */
export function LazyApplication(layout: ChatLayoutOptions) {
  const [Application, setApplication] = useState<ComponentType<ChatLayoutOptions>>();
  useEffect(() => {
    loadApplication().then(
      (loaded) => setApplication(() => loaded),
      (error: unknown) => {
        console.error("[pages] the application didn't load", error);
        setApplication(() => NotLoadedPage);
      },
    );
    // Its first page needs to know this. When it fails, that page says so.
    fetchUserProfile().catch(() => {});
  }, []);
  return Application ? <Application {...layout} /> : <StartPage />;
}

/** The browser remembers what it couldn't load, until the page begins anew. */
function NotLoadedPage() {
  const t = tableTranslate(routeError, useLanguage());
  return <CannotConnectPage action={<a href={location.href}>{t("refreshPage")}</a>} />;
}
