/*
 * Turns the scheduled changes of AI plans into translated titles and descriptions, and drops the
 * other schedules. The order of the schedules is kept.
 */
import type { SubscriptionSchedule } from "#/pages/client/subscriptions";
import type { PageTranslate } from "#/texts/page-texts";
import { isAiPlan, planDisplayName } from "./plans";

interface ScheduleNotice {
  readonly title: string;
  readonly description: string;
}

/** Tells of the changes of plan that are to come. */
export function scheduleNotices(
  schedules: readonly SubscriptionSchedule[],
  t: PageTranslate,
): ScheduleNotice[] {
  return schedules
    .filter(({ scheduled, plan }) => scheduled && isAiPlan(plan))
    .map(({ plan, targetPlan, reason, currentPeriodEnd, cancelAt }) => {
      // `cancelAt` counts only when `currentPeriodEnd` is null or undefined.
      const values = { currentPlan: planDisplayName(plan, t), date: longDate(currentPeriodEnd ?? cancelAt) };
      // Whatever isn't an "update", a missing reason included, is told as a cancellation.
      if (reason !== "update") {
        return {
          title: t("billing.subscriptions.cancelWarningTitle"),
          description: t("billing.subscriptions.cancelWarningDescription", values),
        };
      }
      return {
        title: t("billing.subscriptions.updateWarningTitle"),
        description: t("billing.subscriptions.updateWarningDescription", {
          ...values,
          targetPlan: planDisplayName(targetPlan, t),
        }),
      };
    });
}

/**
 * Takes seconds: 1800014400 is 15 January 2027, but would fall in January 1970 if taken for
 * milliseconds. Without a time the date is left empty.
 */
const longDate = (seconds: number | null | undefined) =>
  seconds ? new Date(seconds * 1000).toLocaleDateString(undefined, { dateStyle: "long" }) : "";
