import { observe } from "#/base/cell";
import type { Dispose } from "#/base/lifetime";
import type { ThemeService } from "#/pages/client/theme-service";
import "./theme.css";

/** Puts the page into the theme, and keeps it there. */
export function showTheme(theme: ThemeService): Dispose {
  const { classList } = document.body;
  classList.add("zavik-theme-root");
  return observe(theme.$.darkMode, (darkMode) => {
    classList.toggle("zavik-theme-dark", darkMode);
    classList.toggle("zavik-theme-light", !darkMode);
  });
}
