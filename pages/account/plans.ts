/*
 * Picks out of a subscription's several plan lists the ones that include credits, and turns a plan
 * id into a name to show.
 */
import type { SubscriptionStatus } from "#/pages/client/subscriptions";
import type { PageTextKey, PageTranslate } from "#/texts/page-texts";

const aiPlanTitles = new Map<string, PageTextKey>([
  ["ai_pro", "billing.subscriptions.aiProPlanTitle"],
  ["ai_max", "billing.subscriptions.aiMaxPlanTitle"],
]);

/** The plans that include credits. */
export function activeAiPlans({ plans, plan, platforms }: SubscriptionStatus): string[] {
  // The same plan may stand in several lists; the Set keeps one of each, so "ai_pro" found twice
  // is returned once, and the filter drops the "" of a missing plan.
  const all = [...plans, plan ?? "", ...(platforms.stripe ?? []), ...(platforms.app_store ?? [])];
  return [...new Set(all)].filter((each) => aiPlanTitles.has(each));
}

export function planDisplayName(plan: string | undefined, t: PageTranslate): string {
  const id = plan?.trim();
  if (!id || id === "none") return t("billing.noSubscription");
  const title = aiPlanTitles.get(id);
  if (title) return t(title);
  return id
    .split("_")
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(" ");
}
