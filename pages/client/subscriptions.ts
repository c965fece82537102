import {
  booleanOf,
  entriesReader,
  listReader,
  needed,
  numberOf,
  otherwise,
  type Read,
  recordReader,
  textOf,
} from "#/base/read-fields";
import { consoleRequest } from "./console-request";
import { backendEndpoints } from "./endpoints";

/** Plans such as "ai_pro" and "ai_max"; "none" or an empty text means no plan. */
export type SubscriptionStatus = Read<typeof readSubscription>;
const readSubscription = recordReader({
  plans: entriesReader(textOf),
  plan: textOf,
  /** By who bills them. */
  platforms: otherwise(recordReader({ stripe: listReader(textOf), app_store: listReader(textOf) }), {}),
});

/** A change of plan that is still to come. Times are seconds since the epoch. */
export type SubscriptionSchedule = Read<typeof readSchedule>;
const readSchedule = recordReader({
  scheduled: otherwise(booleanOf, false),
  plan: needed(textOf),
  targetPlan: textOf,
  /** "update" for a change to another plan; anything else is a cancellation. */
  reason: needed(textOf),
  currentPeriodEnd: numberOf,
  /** Counts when `currentPeriodEnd` is absent. */
  cancelAt: numberOf,
});

export function fetchSubscriptions(): Promise<SubscriptionStatus> {
  return consoleRequest(`${backendEndpoints.consoleServerURL}/api/user/subscriptions`, readSubscription);
}

export function fetchSubscriptionSchedulers(): Promise<SubscriptionSchedule[]> {
  return consoleRequest(
    `${backendEndpoints.consoleServerURL}/api/user/subscriptions/schedulers`,
    listReader(readSchedule),
  );
}

/** The address at which the user manages cards and invoices. */
export function fetchStripePortalUrl(product: string): Promise<string> {
  const query = new URLSearchParams({ product });
  return consoleRequest(`${backendEndpoints.consoleServerURL}/api/stripe/portal?${query}`, textOf);
}
