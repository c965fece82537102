/*
 * Joins the pages of the separate areas into one list and puts the settings last. Moving a spread
 * moves its pages.
 */
import { accountPages } from "#/pages/account/account-pages";
import { appPages } from "#/pages/apps/app-pages";
import { chatPages } from "#/pages/chat/ui/chat-pages";
import { routes } from "#/pages/client/routes";
import type { PageRecord } from "#/pages/kit/page-record";
import { vaultPages } from "#/pages/vault/vault-pages";

/** Every page of the program, in the order of the side navigation. */
export const registeredPages: readonly PageRecord[] = [
  ...chatPages,
  ...appPages,
  ...vaultPages,
  ...accountPages,
  {
    paths: [routes.settings],
    title: "settings.navTitle",
    layout: "window",
    // The import runs when the page is loaded, which keeps the settings out of the code that this
    // list pulls in.
    load: async () => (await import("./settings/settings-page")).PageSettings,
  },
];
