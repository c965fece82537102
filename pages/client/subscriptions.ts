import { consoleRequest } from "./console-request";
import { backendEndpoints } from "./endpoints";

/** The plans of an account, such as "ai_pro". "none" or an empty text means no plan. @public */
export interface SubscriptionStatus {
  readonly plans: readonly string[];
  readonly plan?: string;
  /** The plans by who bills them. */
  readonly platforms: {
    readonly stripe?: readonly string[];
    readonly app_store?: readonly string[];
  };
}

/** A change of plan that is to come. Times are seconds since the epoch. @public */
export interface SubscriptionSchedule {
  readonly scheduled: boolean;
  readonly plan: string;
  readonly targetPlan?: string;
  /** "update" for a change to `targetPlan`; anything else is a cancellation. */
  readonly reason: string;
  readonly currentPeriodEnd?: number;
  /** Counts when `currentPeriodEnd` is absent. */
  readonly cancelAt?: number;
}

/** @public */
export function fetchSubscriptions(): Promise<SubscriptionStatus> {
  return consoleRequest(`${backendEndpoints.consoleServerURL}/api/user/subscriptions`);
}

/** @public */
export function fetchSubscriptionSchedulers(): Promise<SubscriptionSchedule[]> {
  return consoleRequest(`${backendEndpoints.consoleServerURL}/api/user/subscriptions/schedulers`);
}

/** The address at which the user manages cards and invoices. @public */
export function fetchStripePortalUrl(product: string): Promise<string> {
  const query = new URLSearchParams({ product });
  return consoleRequest(`${backendEndpoints.consoleServerURL}/api/stripe/portal?${query}`);
}
