/*
 * Describes the vault's two pages for the router. Each loads its code when it is opened, and the
 * page that a sign-in returns to has no navigation entry.
 */
import { routes } from "#/pages/client/routes";
import type { PageRecord } from "#/pages/kit/page-record";

export const vaultPages: readonly PageRecord[] = [
  {
    paths: [routes.secrets],
    title: "secretsTitle",
    layout: "application",
    navigation: { group: "work", icon: "i-hugeicons:key-02" },
    load: async () => (await import("./vault-page")).PageSecrets,
  },
  {
    paths: [routes.credentialCallback],
    title: "secretsTitle",
    layout: "alone",
    load: async () => (await import("./sign-in/credential-callback-page")).PageCredentialCallback,
  },
];
