/*
 * Describes the billing and invitation pages for the router, importing the code of each only when
 * its `load` is called; guests may open invitations alone.
 */
import { routes } from "#/pages/client/routes";
import type { PageRecord } from "#/pages/kit/page-record";

export const accountPages: readonly PageRecord[] = [
  {
    paths: [routes.billing],
    title: "billing.navTitle",
    layout: "window",
    load: async () => (await import("./billing/billing-page")).PageBilling,
  },
  {
    paths: [routes.invite],
    title: "creditInvite.navTitle",
    openToGuests: true,
    layout: "application",
    load: async () => (await import("./invitations/invite-page")).PageCreditInvite,
  },
];
