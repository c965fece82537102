/*
 * Holds the list of plans that include credits, from which the cards are drawn and against which
 * plan ids are checked. A plan added to it is thereby offered, recognised as active and given its
 * name. The texts are keys, translated only where they are shown.
 */
import type { SubscriptionStatus } from "#/pages/client/subscriptions";
import type { PageTextKey, PageTranslate } from "#/texts/page-texts";

export interface SubscriptionPlan {
  readonly id: string;
  readonly title: PageTextKey;
  readonly price: PageTextKey;
  readonly summary: PageTextKey;
  readonly features: readonly PageTextKey[];
}

/** The plans that include credits. */
export const subscriptionPlans: readonly SubscriptionPlan[] = [
  {
    id: "ai_pro",
    title: "billing.subscriptions.aiProPlanTitle",
    price: "billing.subscriptions.aiProPlanPrice",
    summary: "billing.purchaseDialog.proSummary",
    features: ["billing.subscriptions.aiProPlanFeature1", "billing.subscriptions.aiProPlanFeature2"],
  },
  {
    id: "ai_max",
    title: "billing.subscriptions.aiMaxPlanTitle",
    price: "billing.subscriptions.aiMaxPlanPrice",
    summary: "billing.purchaseDialog.maxSummary",
    features: ["billing.subscriptions.aiMaxPlanFeature1", "billing.subscriptions.aiMaxPlanFeature2"],
  },
];

const findPlan = (id: string) => subscriptionPlans.find((plan) => plan.id === id);
export const isAiPlan = (id: string): boolean => !!findPlan(id);

/** Those of the plans above that the account has. */
export function activeAiPlans({ plans, plan, platforms }: SubscriptionStatus): string[] {
  // Joined in this order, and the Set keeps the first of equals: plans ["ai_max"] with Stripe
  // ["ai_pro", "ai_max"] gives ["ai_max", "ai_pro"]. The purchase modal shows the first of them as
  // the current plan.
  const all = [...plans, plan ?? "", ...(platforms.stripe ?? []), ...(platforms.app_store ?? [])];
  return [...new Set(all)].filter(isAiPlan);
}

export function planDisplayName(plan: string | undefined, t: PageTranslate): string {
  const id = plan?.trim();
  if (!id || id === "none") return t("billing.noSubscription");
  const known = findPlan(id);
  if (known) return t(known.title);
  // An id outside the list is made readable from its parts: "team_yearly" becomes "Team Yearly".
  return id
    .split("_")
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(" ");
}
