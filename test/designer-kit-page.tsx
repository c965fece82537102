import { createRoot } from "react-dom/client";
import "virtual:uno.css";
import { cell } from "#/base/cell";
import { ThemeService } from "#/pages/client/theme-service";
import { DesignerSpecimens } from "#/pages/designer/kit/showcase/designer-specimens";
import { showTheme } from "#/pages/kit/theme/show-theme";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { createPageI18n } from "#/texts/page-texts";

/** The widgets of the designer alone, without the program around them. */
export async function open(): Promise<void> {
  const theme = new ThemeService({ prefersColorScheme$: cell("light") });
  showTheme(theme);
  const root = document.getElementById("root")!;
  root.style.overflow = "auto";
  createRoot(root).render(
    <ThemeProvider theme={theme} i18n={await createPageI18n("en")}>
      <DesignerSpecimens />
    </ThemeProvider>,
  );
}
