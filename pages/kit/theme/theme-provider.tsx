import { ConfigProvider } from "antd";
import { type ReactNode, useEffect } from "react";
import { observe } from "#/base/cell";
import type { ThemeService } from "#/pages/client/theme-service";
import type { PageI18n } from "#/texts/page-texts";
import { I18nProvider } from "../use-translate";
import "./theme.css";
import { ThemeConfigProvider } from "./theme-config-provider";
import { ThemeContext } from "./theme-context";

interface ThemeProviderProps {
  theme: ThemeService;
  i18n: PageI18n;
  motion?: boolean;
  children?: ReactNode;
}

/** Gives a page its texts, its theme and the control kit's look, and keeps the body's theme class. */
export function ThemeProvider({ theme, i18n, motion = false, children }: ThemeProviderProps) {
  useEffect(() => {
    // Messages and dialogs that code opens without a view around them get the same look.
    ConfigProvider.config({
      holderRender: (holder) => (
        <Providers theme={theme} i18n={i18n} motion={motion}>
          {holder}
        </Providers>
      ),
    });
  }, [theme, i18n, motion]);

  useEffect(() => observe(theme.$.darkMode, showDarkMode), [theme]);

  return (
    <Providers theme={theme} i18n={i18n} motion={motion}>
      {children}
    </Providers>
  );
}

function Providers({ theme, i18n, motion, children }: ThemeProviderProps) {
  return (
    <I18nProvider i18n={i18n}>
      <ThemeContext value={theme}>
        <ThemeConfigProvider motion={motion}>{children}</ThemeConfigProvider>
      </ThemeContext>
    </I18nProvider>
  );
}

function showDarkMode(darkMode: boolean): void {
  const { classList } = document.body;
  classList.add("zavik-theme-root");
  classList.toggle("zavik-theme-dark", darkMode);
  classList.toggle("zavik-theme-light", !darkMode);
}
