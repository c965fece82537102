import "virtual:uno.css";
import { createRoot } from "react-dom/client";
import { i18nReady } from "./client/i18n-ready";
import { appTheme } from "./client/theme-service";
import { ThemeProvider } from "./kit/theme/theme-provider";
import { App } from "./shell/app";

const i18n = await i18nReady;
createRoot(document.getElementById("root")!).render(
  <ThemeProvider theme={appTheme} i18n={i18n} motion>
    <App />
  </ThemeProvider>,
);
