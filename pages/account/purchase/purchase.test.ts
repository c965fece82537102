/*
 * Pins down three parts of the purchase page: the action that each plan offers an account, the
 * wording of scheduled plan changes, and the addresses that may be opened for payment. The
 * subscription objects at the top stand for accounts: all of them go through `planActionOf`, and
 * `both` also through `activeAiPlans`. Names and notices are checked against the real English
 * texts, so a change of wording fails here as well.
 */
import { expect, test, vi } from "vitest";
import { createPageI18n } from "#/texts/page-texts";
import { openPurchaseUrl } from "./checkout";
import { planActionOf } from "./plan-action";
import { activeAiPlans, planDisplayName } from "./plans";
import { scheduleNotices } from "./schedule-notices";

const stripe = (...plans: string[]) => ({ plans, platforms: { stripe: plans } });
const appStore = { plans: [], platforms: { app_store: ["ai_pro"] } };
/**
 * The top-level `plans` says only "none", and `ai_pro` stands nowhere but under `app_store`. A
 * check that finds both plans must therefore have looked through the platforms.
 */
const both = { plans: ["none"], plan: "ai_max", platforms: { ...appStore.platforms, stripe: ["ai_max"] } };

test.each([
  {
    of: "an account that isn't known yet",
    subscription: undefined,
    isLoading: true,
    pro: "wait",
    max: "wait",
  },
  { of: "one that can't be loaded", subscription: undefined, pro: "refresh", max: "refresh" },
  { of: "one without a plan", subscription: stripe("none", "team_plus"), pro: "subscribe", max: "subscribe" },
  { of: "a subscriber", subscription: stripe("ai_pro"), pro: "none", max: "manage" },
  { of: "one of the App Store", subscription: appStore, pro: "manageInAppStore", max: "manageInAppStore" },
  { of: "one of both", subscription: both, pro: "none", max: "none" },
])("$of can $pro Pro and $max Max", ({ subscription, isLoading = false, pro, max }) => {
  const actions = ["ai_pro", "ai_max"].map((plan) => planActionOf(plan, subscription, isLoading));
  expect(actions).toEqual([pro, max]);
});

test("plans and what becomes of them are called by their names", async () => {
  const { t } = await createPageI18n("en");
  expect(activeAiPlans(both)).toEqual(["ai_max", "ai_pro"]);
  // The blanks around " none " matter: the name is expected to be recognised without them.
  const names = [undefined, " none ", "ai_pro", "team_plus"].map((plan) => planDisplayName(plan, t));
  expect(names).toEqual(["No plan", "No plan", "Pro", "Team Plus"]);
  const change = { scheduled: true, plan: "ai_pro", targetPlan: "ai_max", reason: "update" };
  // Schedules carry seconds while `Date` counts milliseconds, hence the division by 1000 below.
  // The expected dates are formatted with the same options as in `scheduleNotices`, so the test
  // holds in whatever locale and time zone it runs.
  const dates = [Date.UTC(2027, 0, 15, 12), Date.UTC(2027, 1, 15, 12)];
  const [first, second] = dates.map((time) =>
    new Date(time).toLocaleDateString(undefined, { dateStyle: "long" }),
  );
  // Four schedules go in and two notices come out: `team_plus` is no AI plan and the last one
  // isn't scheduled. The cancelled one has no `currentPeriodEnd`, so its date comes from
  // `cancelAt`.
  const notices = scheduleNotices(
    [
      { ...change, currentPeriodEnd: dates[0]! / 1000 },
      { ...change, reason: "cancel", cancelAt: dates[1]! / 1000 },
      { ...change, plan: "team_plus" },
      { ...change, scheduled: false },
    ],
    t,
  );
  expect(notices.map(({ description }) => description)).toEqual([
    `Your Pro will be automatically updated to Max on ${first}.`,
    `Your Pro will be automatically cancelled on ${second}.`,
  ]);
});

test("only web pages are opened to pay", async () => {
  const open = vi.fn(async () => {});
  await openPurchaseUrl("https://pay.example/1", open);
  // Each of these must be turned down before `open` is called, which is why the last check still
  // finds just the first call.
  for (const address of [undefined, "", "/checkout", "javascript:alert(1)", "file:///etc/passwd"]) {
    await expect(openPurchaseUrl(address, open)).rejects.toThrow("without an address");
  }
  expect(open.mock.calls).toEqual([["https://pay.example/1"]]);
});
