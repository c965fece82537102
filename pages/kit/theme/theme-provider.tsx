import { ConfigProvider } from "antd";
import { type ReactNode, useEffect } from "react";
import type { ThemeService } from "#/pages/client/theme-service";
import type { PageI18n } from "#/texts/page-texts";
import { I18nProvider } from "../use-translate";
import { ThemeConfigProvider } from "./theme-config-provider";
import { ThemeContext } from "./theme-context";

interface ThemeProviderProps {
  theme: ThemeService;
  i18n: PageI18n;
  motion?: boolean;
  children?: ReactNode;
}

/** Gives the views inside it their texts, their theme and the control kit's look. `showTheme` dresses the page itself. */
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
