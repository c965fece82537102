/*
 * Checks how charges are sorted into categories and labelled, how balance lots are ordered, how
 * spend falls on local days, and what UsageStore keeps when requests fail or overlap. The store
 * runs against a fake fetchJson that answers with the number of days in the requested span, so
 * each figure reveals the period it was loaded for.
 */
import { expect, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import type { fetchJson } from "#/pages/client/request";
import { createPageI18n } from "#/texts/page-texts";
import { balanceSourceLabel, modelVendorOf, recordSubjectLabel } from "./charge-labels";
import { billingCategoryOf, buildDailyTrend, sortBalanceLots, summarizeCategories } from "./usage-figures";
import { UsageStore } from "./usage-store";

// Image words must stand alone. A dash ends a word, so "nano-banana" matches, but an underscore
// doesn't, so "image_gen" fails just as "imagery" does. A source with "llm" is chat before its
// subject is looked at.
test.each([
  ["SERVICE_LLM", "gpt-image-1", "chat"],
  ["SERVICE_MERIX_API", "nano-banana", "image"],
  ["SERVICE_MERIX_API", "image_gen", "other"],
  ["SERVICE_CLOUD_TASK", "imagery", "other"],
  ["SERVICE_IMAGE", "", "image"],
])("%s with %s counts as %s", (source, subject, category) => {
  expect(billingCategoryOf(source, subject)).toBe(category);
});

test("models are called after who makes them, and what has no name shows its own", async () => {
  const { t } = await createPageI18n("en");
  // "fal/flux" and "fal-ai/flux" differ on purpose: the pattern wants the slash right after "fal",
  // so the second shows its own prefix.
  const vendors = {
    "gpt-4o": "OpenAI",
    "o3-mini": "OpenAI",
    "anthropic:claude-sonnet": "Anthropic",
    "Qwen/Qwen3": "Alibaba",
    "meta-llama/llama-3": "Meta",
    "sonar-pro": "Perplexity",
    "fal/flux": "Fal",
    "fal-ai/flux": "fal-ai",
    "Vendor X:some-model": "Vendor X",
    " ": "Unknown source",
  };
  const ids = Object.keys(vendors);
  expect(Object.fromEntries(ids.map((id) => [id, modelVendorOf(id, t)]))).toEqual(vendors);
  expect(recordSubjectLabel("SERVICE_CLOUD_TASK", "", t)).toBe("Cloud Task");
  expect(["BONUS_Monthly", "gift_card"].map((kind) => balanceSourceLabel(kind, t))).toEqual([
    "Monthly bonus",
    "gift_card",
  ]);
});

test("what expires soonest comes first, and what is used up last", () => {
  // A lot without expiry sorts after those that have one, and the used up lot goes last although
  // it expires first. Ties go to the larger credit, compared as numbers, so "30" precedes "3".
  const lots = [
    { id: "used up", currentCredit: 0, expiresAt: 1 },
    { id: "stays", currentCredit: "3" },
    { id: "more of the same day", currentCredit: 2, expiresAt: 5 },
    { id: "less of the same day", currentCredit: "1", expiresAt: 5 },
    { id: "stays too", currentCredit: "30" },
  ].map((lot) => ({ sourceType: "purchased", originalCredit: 30, ...lot }));
  expect(sortBalanceLots(lots).map(({ id }) => id)).toEqual([
    "more of the same day",
    "less of the same day",
    "stays too",
    "stays",
    "used up",
  ]);
});

test("a day's spend counts on the user's own day, also where clocks change", () => {
  // Set before the dates below are made, since their local parts are read in this zone.
  vi.stubEnv("TZ", "Europe/Berlin");
  const now = new Date(2026, 2, 31, 12).getTime(); // two days after clocks went forward
  // Seven days up to 31 March begin on the 25th, so the entry of the 24th finds no day and is
  // dropped. "much" is no number and adds 0.
  const items = [
    { time: new Date(2026, 2, 28, 23, 59).getTime(), totalCredit: "0.5" },
    { time: new Date(2026, 2, 29, 0, 0).getTime(), totalCredit: 2 },
    { time: new Date(2026, 2, 24, 23, 59).getTime(), totalCredit: 9 }, // too early
    { time: now, totalCredit: "much" },
  ];
  const trend = buildDailyTrend({ days: 7, spend: { items, subjectTotals: {} } }, now);
  expect(trend.map(({ credit }) => credit)).toEqual([0, 0, 0, 0.5, 2, 0, 0]);
  // Steps of a fixed 24 hours would land on 23:00 for the days before the change; setHours counts
  // in local time and stays at midnight.
  expect(trend.map(({ day }) => new Date(day).getHours())).toEqual([0, 0, 0, 0, 0, 0, 0]);
  vi.unstubAllEnvs();
});

test("spend keeps its own period, whatever fails or comes late", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const restore = replaceDeployment({ endpoints: { PROD: { insightServerURL: "http://usage" } } });
  const broken = new Set<string>();
  let isSlow = false;
  const store = new UsageStore((async (url: string, read: (answer: unknown) => unknown) => {
    const { pathname, searchParams } = new URL(url);
    const of = (name: string) => Number(searchParams.get(name));
    // The logs request carries from and to instead, so days comes out as 0 there and goes unused.
    const days = Math.round((of("endTime") - of("startTime")) / 86_400_000);
    if (isSlow) await new Promise((resolve) => setTimeout(resolve, 20));
    if (broken.has(pathname) || broken.has("all")) throw new Error(`no ${pathname}`);
    if (pathname === "/v1/logs/billing") return read({});
    // One answer serves both stats paths, as each reader picks its own field. The credit is a
    // string, so the sum also depends on its conversion.
    const ofSubject = { totalCredit: `${days}`, eventCount: days };
    return read({
      items: [],
      total: { eventCount: days },
      subjectTotals: { SERVICE_LLM: { "": ofSubject } },
    });
  }) as typeof fetchJson);
  const known = () => {
    const { usage, error, period } = store.$.state$.peek();
    // The first summary is "chat", which is where SERVICE_LLM is counted.
    const spent = usage?.spend && summarizeCategories(usage)[0]!.credit;
    return { period, of: usage?.days, spent, calls: usage?.metering?.total?.eventCount, failed: !!error };
  };

  await store.load();
  expect(known()).toEqual({ period: 30, of: 30, spent: 30, calls: 30, failed: false });
  expect(store.$.state$.peek().usage?.logs).toEqual([]);
  broken.add("all");
  await store.load(7);
  // With every request failed, the period has moved to 7 while the figures are still those of 30
  // days.
  expect(known()).toEqual({ period: 7, of: 30, spent: 30, calls: 30, failed: true });
  broken.clear();
  broken.add("/v2/stats/billing");
  await store.load();
  // load() without an argument repeats the 7 days. Spend failed and the earlier one was of 30
  // days, so it is left undefined.
  expect(known()).toEqual({ period: 7, of: 7, spent: undefined, calls: 7, failed: true });
  broken.clear();

  // The flag is read as a request starts, so it can be cleared once the first load is under way.
  // That load ends last, and its 30 must not replace the 7.
  isSlow = true;
  const slow = store.load(30);
  isSlow = false;
  await store.load(7);
  await slow;
  expect(known()).toEqual({ period: 7, of: 7, spent: 7, calls: 7, failed: false });
  store.dispose();
  restore();
});
