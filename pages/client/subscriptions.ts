import type { SubscriptionSchedule, SubscriptionStatus } from "#/contracts/billing";
import { consoleRequest } from "./console-request";
import { backendEndpoints } from "./endpoints";
import { unread } from "./records/unread";

export type { SubscriptionSchedule, SubscriptionStatus };

export function fetchSubscriptions(): Promise<SubscriptionStatus> {
  return consoleRequest(
    `${backendEndpoints.consoleServerURL}/api/user/subscriptions`,
    unread<SubscriptionStatus>,
  );
}

export function fetchSubscriptionSchedulers(): Promise<SubscriptionSchedule[]> {
  return consoleRequest(
    `${backendEndpoints.consoleServerURL}/api/user/subscriptions/schedulers`,
    unread<SubscriptionSchedule[]>,
  );
}

/** The address at which the user manages cards and invoices. */
export function fetchStripePortalUrl(product: string): Promise<string> {
  const query = new URLSearchParams({ product });
  return consoleRequest(`${backendEndpoints.consoleServerURL}/api/stripe/portal?${query}`, unread<string>);
}
