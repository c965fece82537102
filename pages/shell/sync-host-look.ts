import { observe } from "#/base/cell";
import type { HostServices } from "#/pages/client/host-services";
import { appTheme } from "#/pages/client/theme-service";
import type { PageI18n } from "#/texts/page-texts";

/** Keeps what the host draws, such as the title bar and the tray's menu, in the theme and the language of the page. */
export function syncHostLook({ host, setLocale }: HostServices, { lang$ }: PageI18n): void {
  observe(appTheme.$.darkMode, (darkMode) => {
    host.setWindowsTheme(darkMode ? "dark" : "light").catch((error: unknown) => {
      console.warn("[deva-diduded] failed to sync windows title bar overlay", error);
    });
  });
  observe(lang$, (language) => {
    setLocale(language).catch((error: unknown) => {
      console.warn("[deva-diduded] failed to sync tray locale", error);
    });
  });
}
