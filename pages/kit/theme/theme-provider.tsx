import { type ReactNode, useEffect } from "react";
import type { ThemeService } from "#/pages/client/theme-service";
import type { PageI18n } from "#/texts/page-texts";
import { Confirmations } from "../confirmation";
import { watchKeys } from "../held-keys";
import { keepUndoInField } from "../keep-undo";
import { Toasts } from "../toasts";
import { I18nProvider } from "../use-translate";
import { watchPlace } from "../way-back";
import { ThemeContext } from "./theme-context";

interface ThemeProviderProps {
  readonly theme: ThemeService;
  readonly i18n: PageI18n;
  readonly children?: ReactNode;
}

/**
 * Gives the views inside it their texts and their theme, and a place to what code says and asks without a view of its
 * own. `showTheme` dresses the page itself.
 */
export function ThemeProvider({ theme, i18n, children }: ThemeProviderProps) {
  useEffect(watchKeys, []);
  useEffect(keepUndoInField, []);
  useEffect(watchPlace, []);
  return (
    <I18nProvider i18n={i18n}>
      <ThemeContext value={theme}>
        {children}
        <Confirmations />
        <Toasts />
      </ThemeContext>
    </I18nProvider>
  );
}
