/*
 * Checks billing at two levels. The first test drives subscriptions and wallets directly with a
 * clock it moves by hand, so that months pass at once. The second starts a whole cloud, makes up
 * charges through the control fault and compares the sums, counts and log entries that the usage
 * service reports for them.
 */
import { expect, test } from "vitest";
import { FileState } from "../state";
import { startTestCloud, temporaryFolder } from "../test-cloud";
import { signInTo } from "../test-sign-in";
import { Subscriptions } from "./subscriptions";
import { month, Wallets } from "./wallets";

test("a plan brings credits each month, and ends or changes when the paid month does", () => {
  const clock = { time: Date.now(), now: () => clock.time, wait: async () => {} };
  const state = new FileState(temporaryFolder());
  const wallets = new Wallets(state, clock);
  const subscriptions = new Subscriptions(state, clock, wallets);
  // Leaves a lot of zero credits, which `lotsOf` hides. Without any lot, the wallet would be
  // filled with those of a new user, and they would show up in the expected lists.
  wallets.setCredits("ann", 0);
  const plan = () => subscriptions.of("ann").plans[0];
  const credits = () => wallets.lotsOf("ann").map(({ currentCredit }) => currentCredit);

  subscriptions.change("ann", "ai_pro");
  subscriptions.change("ann", "ai_max"); // more begins at once
  // The newest lot comes first; the 22 of the smaller plan stay beside the 120 until their own
  // month is over.
  expect([plan(), credits()]).toEqual(["ai_max", [120, 22]]);
  subscriptions.change("ann", "ai_pro"); // less does not
  expect(plan()).toBe("ai_max");
  clock.time += month;
  // Asking for the plan is what begins the new month and books its 22 credits, so `plan()` has to
  // be evaluated before `credits()`. Both earlier lots expire at exactly this time.
  expect([plan(), credits()]).toEqual(["ai_pro", [22]]);
  clock.time += month;
  // Nothing was scheduled this time, so the plan renews itself; the new lot takes the place of the
  // expired one.
  expect([plan(), credits()]).toEqual(["ai_pro", [22]]);
  subscriptions.change("ann", undefined);
  expect(subscriptions.of("ann").schedules[0]).toMatchObject({ plan: "ai_pro", reason: "cancel" });
  clock.time += month;
  expect([plan(), credits()]).toEqual([undefined, []]);
  state.close();
});

// Covers no charges at all, fewer than a page of the log, and far more than one.
test.each([0, 3, 10_000])("with %i charges, all that is told of them comes to the same", async (charges) => {
  const cloud = await startTestCloud();
  await cloud.fault("billing", { user: "alex", charges });
  const cookie = await signInTo(cloud.settings.webAppURL);
  const ask = async (path: string) =>
    (await fetch(cloud.settings.endpoints.PROD.insightServerURL + path, { headers: { cookie } })).json();
  const period = `startTime=0&endTime=${Date.now()}`;
  // Items have either credits or a count of events; the missing one counts as 0, so one function
  // adds up both replies.
  const sum = (amounts: readonly { totalCredit?: number; eventCount?: number }[]) =>
    amounts.reduce((total, { totalCredit = 0, eventCount = 0 }) => total + totalCredit + eventCount, 0);
  const subjects = (totals: object) => Object.values(totals).flatMap((each: object) => Object.values(each));

  const spend = await ask(`/v2/stats/billing?${period}`);
  // Each charge is rounded to a millionth, so 10,000 of them may miss the 200 credits by up to
  // 0.005.
  expect(sum(spend.items)).toBeCloseTo(charges * 0.02, 1);
  expect(sum(subjects(spend.subjectTotals))).toBeCloseTo(sum(spend.items), 4);
  const metering = await ask(`/v2/stats/metering?${period}`);
  expect([metering.total.eventCount, sum(subjects(metering.subjectTotals))]).toEqual([charges, charges]);
  const { items } = await ask(`/v1/logs/billing?from=0&to=${Date.now()}&page=1`);
  expect(items).toHaveLength(Math.min(charges, 50));
});
