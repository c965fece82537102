import type { BalanceLot, BillingLogEntry, BillingStatsReply, MeteringStatsReply } from "#/contracts/billing";

const billingCategories = ["chat", "image", "other"] as const;
export type BillingCategory = (typeof billingCategories)[number];

/** What the services know of a period. What could not be loaded is absent. */
export interface Usage {
  /** So many last days. */
  readonly days: number;
  readonly spend?: BillingStatsReply | undefined;
  readonly metering?: MeteringStatsReply | undefined;
  readonly logs?: readonly BillingLogEntry[] | undefined;
}

export interface CategorySummary {
  readonly category: BillingCategory;
  readonly credit: number;
  readonly eventCount: number;
}

interface DailySpend {
  /** The midnight with which the day begins. */
  readonly day: number;
  readonly credit: number;
}

const imageWords = /\b(image|img|picture|photo|png|jpg|jpeg|flux|banana|gpt-image|stable-diffusion)\b/;
const shownRecords = 20;

export function billingCategoryOf(source: string, subject: string): BillingCategory {
  const service = source.toLowerCase();
  if (service.includes("llm")) return "chat";
  return service.includes("image") || imageWords.test(subject.toLowerCase()) ? "image" : "other";
}

export function summarizeCategories({ spend, metering }: Usage): CategorySummary[] {
  const sums = new Map(billingCategories.map((category) => [category, { credit: 0, eventCount: 0 }]));
  for (const [category, { totalCredit }] of byCategory(spend)) {
    sums.get(category)!.credit += toCreditNumber(totalCredit);
  }
  for (const [category, { eventCount }] of byCategory(metering)) sums.get(category)!.eventCount += eventCount;
  return Array.from(sums, ([category, sum]) => ({ category, ...sum }));
}

/** Calendar days, of which today is the last. */
export function buildDailyTrend({ spend, days }: Usage, now = Date.now()): DailySpend[] {
  const credits = new Map<number, number>();
  for (let ago = days - 1; ago >= 0; ago--) {
    credits.set(new Date(now).setHours(-24 * ago, 0, 0, 0), 0);
  }
  for (const { time, totalCredit } of spend?.items ?? []) {
    const day = new Date(time).setHours(0, 0, 0, 0);
    const credit = credits.get(day);
    if (credit !== undefined) credits.set(day, credit + toCreditNumber(totalCredit));
  }
  return Array.from(credits, ([day, credit]) => ({ day, credit }));
}

export function newestRecords(logs: readonly BillingLogEntry[]) {
  return logs
    .toSorted((a, b) => b.createdAt - a.createdAt)
    .slice(0, shownRecords)
    .map((charge) => ({ ...charge, source: charge.source ?? "", subject: charge.subject ?? "" }));
}

/** What can be spent comes first, and of that what expires soonest. */
export function sortBalanceLots(lots: readonly BalanceLot[]): BalanceLot[] {
  const expiry = ({ expiresAt }: BalanceLot) => expiresAt || Number.MAX_VALUE;
  const credit = ({ currentCredit }: BalanceLot) => toCreditNumber(currentCredit);
  return lots.toSorted(
    (a, b) => Number(credit(b) > 0) - Number(credit(a) > 0) || expiry(a) - expiry(b) || credit(b) - credit(a),
  );
}

export function toCreditNumber(value: unknown): number {
  const credits = Number(value ?? 0);
  return Number.isFinite(credits) ? credits : 0;
}

function byCategory<T>(
  reply: { readonly subjectTotals: Readonly<Record<string, Readonly<Record<string, T>>>> } | undefined,
): [BillingCategory, T][] {
  return Object.entries(reply?.subjectTotals ?? {}).flatMap(([source, subjects]) =>
    Object.entries(subjects).map(([subject, total]): [BillingCategory, T] => [
      billingCategoryOf(source, subject),
      total,
    ]),
  );
}
