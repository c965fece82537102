/*
 * Lists the app pages for navigation and routing, each with a `load` that imports its component
 * when it is needed. Importing this module also has effects: it registers three clean-ups for
 * signing out and puts the workflow composer in its seat in the chat. The dynamic imports keep the
 * code of all these out of the first load.
 */
import { lazy } from "react";
import { workflowSeat } from "#/pages/chat/ui/workflow-seat";
import { routes } from "#/pages/client/routes";
import type { PageRecord } from "#/pages/kit/page-record";
import { forgetAtSignOut } from "#/pages/session/forget-user";

forgetAtSignOut(async (userId) => (await import("./try/list-stores")).forgetTriedPackages(userId));
// The cache is opened for this user alone, so the applets of others on the machine stay.
forgetAtSignOut(async (userId) => {
  const { AppletCache } = await import("./applets/applet-cache");
  await new AppletCache(userId).clear();
});
// The readmes are not kept by user, so the whole cache goes.
forgetAtSignOut(async () => {
  const { packageReadmeCache } = await import("#/pages/flow/workspace/registry/package-readme-cache");
  await packageReadmeCache.clear();
});
// Set on import, so this module has to be loaded before the chat draws the seat. The composer's
// own code comes when it is first rendered.
workflowSeat.Composer = lazy(() => import("./composer/workflow-composer"));

export const appPages: readonly PageRecord[] = [
  {
    paths: [routes.try, routes.tryPackage, routes.tryOwnedPackage],
    title: "try.title",
    layout: "own",
    navigation: { group: "work", icon: "i-hugeicons:app-store" },
    load: async () => (await import("./try/try-page")).PageTry,
  },
  {
    paths: [routes.applets],
    title: "applets.mine",
    layout: "application",
    navigation: { group: "work", icon: "i-hugeicons:dashboard-square-01" },
    load: async () => (await import("./applets/applets-page")).PageApplets,
  },
  {
    paths: [routes.webIde, routes.webIdeProject],
    title: "webIde.title",
    layout: "application",
    navigation: { group: "work", icon: "i-carbon:3d-curve-auto-colon" },
    load: async () => (await import("./web-ide/web-ide-page")).PageWebIde,
  },
];
