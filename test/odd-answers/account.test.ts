/*
 * Asks for the answers that the account pages rely on, has SpoiltCloud spoil them and gathers what
 * gets lost beyond the odd value. Many uses go the way of a page, from the request to labels and
 * figures, because a wrong value may pass the reading and fail only where it is shown. Each use
 * returns a list of what is left to see, or throws if there is nothing to go on with. The test
 * first puts in answers with several entries, then runs the uses one after another and expects no
 * loss.
 */
import { expect, test } from "vitest";
import {
  balanceSourceLabel,
  billingSourceLabel,
  recordSubjectLabel,
} from "#/pages/account/billing/charge-labels";
import {
  billingCategoryOf,
  buildDailyTrend,
  newestRecords,
  sortBalanceLots,
  summarizeCategories,
} from "#/pages/account/billing/usage-figures";
import { UsageStore } from "#/pages/account/billing/usage-store";
import { fetchAllAvailableBalance, summarizeBalance } from "#/pages/account/credit-balance";
import {
  checkInvitationActivation,
  fetchInvitationAccepted,
  fetchRegisterInvitation,
} from "#/pages/account/invitations/invitation-service";
import { redemptionStatus } from "#/pages/account/invitations/redemption-counts";
import { fetchTopUpUrl } from "#/pages/account/purchase/checkout";
import { activeAiPlans } from "#/pages/account/purchase/plans";
import { scheduleNotices } from "#/pages/account/purchase/schedule-notices";
import { topUpPacks } from "#/pages/account/purchase/top-up-packs";
import { UnreadableAnswerError } from "#/pages/client/request-error";
import {
  fetchStripePortalUrl,
  fetchSubscriptions,
  fetchSubscriptionSchedulers,
} from "#/pages/client/subscriptions";
import { createPageI18n } from "#/texts/page-texts";
import { SpoiltCloud, type Use } from "./spoil-answers";

const { t } = await createPageI18n("en");

const uses: readonly Use[] = [
  {
    name: "the balance",
    needs: ["items"],
    see: async () =>
      sortBalanceLots(summarizeBalance(await fetchAllAvailableBalance()).items).map(({ sourceType }) =>
        balanceSourceLabel(sourceType, t),
      ),
  },
  {
    name: "the plan",
    needs: ["data", "data.plans"],
    see: async () => [activeAiPlans(await fetchSubscriptions()).join()],
  },
  {
    name: "changes of the plan",
    needs: ["data"],
    see: async () => scheduleNotices(await fetchSubscriptionSchedulers(), t),
  },
  {
    name: "what credits went to",
    needs: ["items"],
    see: async () => {
      const store = new UsageStore();
      await store.load();
      const { usage, error } = store.$.state$.peek();
      store.dispose();
      // The store puts a failure into its state, so it is thrown from here. One of the three parts
      // missing is enough.
      if (!usage?.spend || !usage.metering || !usage.logs) throw error;
      // Joined into one string, the category and labels of a charge count as one thing seen.
      const charges = newestRecords(usage.logs).map(({ source, subject }) =>
        [
          billingCategoryOf(source, subject),
          billingSourceLabel(source, t),
          recordSubjectLabel(source, subject, t),
        ].join(),
      );
      return [...summarizeCategories(usage), ...buildDailyTrend(usage), ...charges];
    },
  },
  {
    name: "the user's invitation",
    needs: ["data", "data.invitationCode", "data.redemptions"],
    see: async () => {
      const invitation = await fetchRegisterInvitation();
      const status = redemptionStatus(invitation, t);
      if (!invitation.redemptions) throw new UnreadableAnswerError(); // the page says so and keeps the rest
      // The status stands beside the single redemptions, so an odd entry must leave both the
      // status and the other entry.
      return [status, ...invitation.redemptions];
    },
  },
  {
    name: "another's invitation",
    needs: ["data", "data.hasAccepted"],
    see: async () => [await checkInvitationActivation("FRIEND"), await fetchInvitationAccepted()],
  },
  { name: "the way to credits", see: async () => [await fetchTopUpUrl(topUpPacks[0].priceCode)] },
  {
    name: "the way to cards and invoices",
    needs: ["data"],
    see: async () => [await fetchStripePortalUrl("ai_pro")],
  },
];

test("an odd value in an answer takes nothing else of the account with it", async () => {
  const cloud = await SpoiltCloud.start();
  // Two schedules that differ in their reason, so that one stays to be seen when the other is
  // spoilt.
  const schedule = { scheduled: true, plan: "ai_pro", targetPlan: "ai_max", reason: "update", cancelAt: 2e9 };
  cloud.given.set("schedulers", { success: true, data: [schedule, { ...schedule, reason: "cancel" }] });
  const friend = { inviteeId: "kim", inviteeUsername: "Kim", acceptedAt: "2026-01-13T09:30:00Z" };
  const invitation = { invitationCode: "MINE", totalRedemptions: 2, remainingRedemptions: 3 };
  const redemptions = [friend, { ...friend, inviteeId: "lee" }];
  cloud.given.set("register_invitations", { success: true, data: { ...invitation, redemptions } });
  const losses = [];
  // The losses of all uses are gathered before the check, so that a failing run names them
  // together.
  for (const use of uses) losses.push(...(await cloud.findLosses(use)));
  expect(losses).toEqual([]);
});
