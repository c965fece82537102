/*
 * Renders the specimens in the page's root element for a guest, in the language and colour scheme
 * that the test names. The scheme is a fixed cell given to the theme service, which is shown
 * before anything is rendered, so the setting of the machine has no say in it.
 */
import { createRoot } from "react-dom/client";
import "virtual:uno.css";
import { cell } from "#/base/cell";
import { ThemeService } from "#/pages/client/theme-service";
import { guestUser } from "#/pages/client/user-profile";
import { AllSpecimens } from "#/pages/designer/handles/showcase/all-specimens";
import { showTheme } from "#/pages/kit/theme/show-theme";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { UserProfileContext } from "#/pages/session/use-user-profile";
import { WebStoreProvider } from "#/pages/session/web-store-provider";
import type { Language } from "#/texts/language";
import { createPageI18n } from "#/texts/page-texts";

/** The widgets of the designer and the editors of handles alone, without the program around them. */
export async function open(language: Language = "en", scheme: "light" | "dark" = "light"): Promise<void> {
  const theme = new ThemeService({ prefersColorScheme$: cell(scheme) });
  showTheme(theme);
  const root = document.getElementById("root")!;
  // The root element scrolls by itself, so that specimens below the edge of the window can still
  // be reached.
  root.style.overflow = "auto";
  createRoot(root).render(
    <ThemeProvider theme={theme} i18n={await createPageI18n(language)}>
      <UserProfileContext value={guestUser}>
        <WebStoreProvider>
          <AllSpecimens />
        </WebStoreProvider>
      </UserProfileContext>
    </ThemeProvider>,
  );
}
