import {
  entriesReader,
  needed,
  numberOf,
  otherwise,
  type Read,
  recordReader,
  tableReader,
  textOf,
  timeOf,
} from "#/base/read-fields";
import { amountOf, type BalanceLot } from "../credit-balance";

const billingCategories = ["chat", "image", "other"] as const;
export type BillingCategory = (typeof billingCategories)[number];

/** What was paid for one use of a service. */
const readCharge = recordReader({
  eventID: otherwise(textOf, ""),
  /** The service's code, such as "SERVICE_LLM". */
  source: otherwise(textOf, ""),
  /** The model or item that was used. */
  subject: otherwise(textOf, ""),
  debitCredit: amountOf,
  createdAt: timeOf,
});
export type Charge = Read<typeof readCharge>;
export const readCharges = recordReader({ items: entriesReader(readCharge) });

export const readSpend = recordReader({
  /** A sum for each day on which there was one. */
  items: entriesReader(recordReader({ time: needed(timeOf), totalCredit: amountOf })),
  /** By source, and by its subjects. */
  subjectTotals: otherwise(tableReader(tableReader(recordReader({ totalCredit: amountOf }))), {}),
});

const readCount = recordReader({ eventCount: needed(numberOf) });
export const readMetering = recordReader({
  total: readCount,
  subjectTotals: otherwise(tableReader(tableReader(readCount)), {}),
});

/** What the services know of a period. What could not be loaded is absent. */
export interface Usage {
  /** So many last days. */
  readonly days: number;
  readonly spend?: Read<typeof readSpend> | undefined;
  readonly metering?: Read<typeof readMetering> | undefined;
  readonly logs?: readonly Charge[] | undefined;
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

export function newestRecords(logs: readonly Charge[]): readonly Charge[] {
  return logs.toSorted((a, b) => (b.createdAt ?? 0) - (a.createdAt ?? 0)).slice(0, shownRecords);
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
