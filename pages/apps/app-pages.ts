import { routes } from "#/pages/client/routes";
import type { PageRecord } from "#/pages/kit/page-record";

export const appPages: readonly PageRecord[] = [
  {
    paths: [routes.webIde, routes.webIdeProject],
    title: "webIde.title",
    layout: "application",
    navigation: { group: "work", icon: "i-carbon:3d-curve-auto-colon" },
    load: async () => (await import("./web-ide/web-ide-page")).PageWebIde,
  },
];
