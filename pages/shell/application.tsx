/*
 * Makes the router for the whole set of pages and shows it inside the theme.
 */
import "virtual:uno.css";
import { useEffect, useState } from "react";
import { createBrowserRouter, RouterProvider } from "react-router";
import { appTheme } from "#/pages/client/theme-service";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { useI18n } from "#/pages/kit/use-translate";
import type { ChatLayoutOptions } from "./layout/chat-layout";
import { createRoutes } from "./route-table";

/** The pages themselves, with all that they share. */
export function Application(layout: ChatLayoutOptions) {
  const i18n = useI18n();
  // Made in the initial state, so drawing again keeps the router and with it the current page. The
  // routes take `layout` from the first drawing.
  const [router] = useState(() => createBrowserRouter(createRoutes(layout)));
  useEffect(() => () => router.dispose(), [router]);
  return (
    <ThemeProvider theme={appTheme} i18n={i18n}>
      <RouterProvider router={router} />
    </ThemeProvider>
  );
}
