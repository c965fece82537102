import type { SubscriptionStatus } from "#/pages/client/subscriptions";
import { activeAiPlans, isAiPlan } from "./plans";

/** What one can do about a plan: subscribe to it, or change the one there is where it is billed. */
export type PlanAction = "wait" | "refresh" | "subscribe" | "manageInAppStore" | "none" | "manage";

/** Nobody is offered a plan before it is known whether they have one: they would pay twice. */
export function planActionOf(
  plan: string,
  subscription: SubscriptionStatus | undefined,
  isLoading: boolean,
): PlanAction {
  if (!subscription) return isLoading ? "wait" : "refresh";
  const active = activeAiPlans(subscription);
  if (active.length === 0) return "subscribe";
  if (isBilledByAppStore(subscription) && !subscription.platforms.stripe?.some(isAiPlan))
    return "manageInAppStore";
  return active.includes(plan) ? "none" : "manage";
}

export function isBilledByAppStore({ platforms }: SubscriptionStatus): boolean {
  return !!platforms.app_store?.some(isAiPlan);
}
