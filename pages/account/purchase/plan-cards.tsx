/*
 * Draws a card for each subscription plan, with one button whose meaning depends on what the
 * account already has. planActionOf turns the shared balance state into an action, which decides
 * the label, the look, whether the button can be pressed and what act does. Payments and changes
 * happen on pages opened outside, and a card follows when the store's state changes. Nothing here
 * starts the first load, so the buttons wait as long as the store is idle and knows no
 * subscription.
 */
import { buildSubscriptionCheckoutUrl } from "#/pages/client/subscription-checkout";
import { fetchStripePortalUrl } from "#/pages/client/subscriptions";
import { Badge } from "#/pages/kit/badge";
import { Button } from "#/pages/kit/button";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { toast } from "#/pages/kit/toast";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useUserProfile } from "#/pages/session/use-user-profile";
import { useWebStore } from "#/pages/session/web-store-provider";
import { creditBalanceStoreOf } from "../credit-balance-store";
import { clientPlatform, openPurchaseUrl } from "./checkout";
import { type PlanAction, planActionOf } from "./plan-action";
import { activeAiPlans, type SubscriptionPlan, subscriptionPlans } from "./plans";
import styles from "./offer-cards.module.css";

export function PlanCards() {
  return (
    <div className={styles.cards}>
      {subscriptionPlans.map((plan) => (
        <PlanCard key={plan.id} plan={plan} />
      ))}
    </div>
  );
}

function PlanCard({ plan }: { readonly plan: SubscriptionPlan }) {
  const t = useTranslate();
  const { uid } = useUserProfile();
  const openExternal = useLayoutOutletContext()?.openExternal;
  const { isBusy, run } = useAction();
  const balance = creditBalanceStoreOf(useWebStore());
  const { subscription, status } = useValue(balance.$.state$);
  const isCurrent = !!subscription && activeAiPlans(subscription).includes(plan.id);
  // An account with "ai_pro" from Stripe gets "none" on that card and "manage" on "ai_max". If
  // only the App Store bills it, both cards get "manageInAppStore", even the current one.
  const action = planActionOf(plan.id, subscription, status === "loading" || status === "idle");

  // The Record type makes the compiler ask for a label when PlanAction grows. The two manage
  // actions read alike and differ in what act does.
  const labels: Record<PlanAction, string> = {
    wait: t("billing.subscriptions.loadingButton"),
    refresh: t("billing.refresh"),
    subscribe: t("billing.subscriptions.subscribePlanButton", { plan: t(plan.title) }),
    none: t("billing.subscriptions.currentSubscriptionButton"),
    manage: t("billing.subscriptions.modifySubscriptionButton"),
    manageInAppStore: t("billing.subscriptions.modifySubscriptionButton"),
  };

  async function act(): Promise<void> {
    switch (action) {
      case "refresh":
        return balance.refresh({ force: true, includeSchedules: true });
      case "subscribe": {
        // They may have subscribed in the browser meanwhile, and would pay twice.
        await balance.refresh({ force: true, includeSchedules: true });
        // Asks again with the state after the refresh, as action still comes from the render that
        // was clicked. Passing false turns a missing subscription into "refresh", so no checkout
        // opens while it is unknown whether there is a plan.
        if (planActionOf(plan.id, balance.$.state$.peek().subscription, false) !== "subscribe") return;
        const checkout = { clientPlatform, plan: plan.id, redirect: location.href, userId: uid };
        return openPurchaseUrl(buildSubscriptionCheckoutUrl(checkout), openExternal);
      }
      case "manage":
        return openPurchaseUrl(await fetchStripePortalUrl("ai"), openExternal);
      case "manageInAppStore":
        return toast.warning(t("billing.subscriptions.appleStoreWarning"));
      // The button is disabled for these two; they stand here so that the switch names each
      // action.
      case "wait":
      case "none":
    }
  }

  return (
    <section className={styles.card} data-current={isCurrent || undefined}>
      <header className={styles.head}>
        <h4 className={styles.title}>{t(plan.title)}</h4>
        {isCurrent && (
          <Badge variant="secondary">{t("billing.subscriptions.currentSubscriptionButton")}</Badge>
        )}
      </header>
      <p className={styles.description}>{t(plan.summary)}</p>
      <p>
        <strong className={styles.price}>{t(plan.price)}</strong>
        <span className={styles.description}>{t("billing.subscriptions.priceUnit")}</span>
      </p>
      <ul className={styles.features}>
        {plan.features.map((feature) => (
          <li key={feature}>
            <i className="i-hugeicons:tick-02" aria-hidden />
            {t(feature)}
          </li>
        ))}
      </ul>
      <Button
        block
        variant={action === "subscribe" ? "primary" : "default"}
        busy={isBusy}
        disabled={action === "wait" || action === "none"}
        onClick={() => void run(act)}
      >
        {labels[action]}
      </Button>
    </section>
  );
}
