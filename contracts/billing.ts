import { z } from "zod";

/** Credits from one source. Only those of general scope are spendable on everything. Amounts are US dollars. */
export const BalanceLot = z.object({
  id: z.string(),
  serviceScope: z.string().nullish(),
  sourceType: z.string(),
  originalCredit: z.union([z.number(), z.string()]),
  currentCredit: z.union([z.number(), z.string()]),
  /** Milliseconds since the epoch; absent for credits that stay. */
  expiresAt: z.number().nullish(),
});
export type BalanceLot = z.infer<typeof BalanceLot>;

export const AvailableBalance = z.object({
  items: z.array(BalanceLot),
  /** Asks for the next page; absent on the last one. */
  nextToken: z.string().optional(),
});
export type AvailableBalance = z.infer<typeof AvailableBalance>;

/** Plans such as "ai_pro" and "ai_max"; "none" or an empty text means no plan. */
export const SubscriptionStatus = z.object({
  plans: z.array(z.string()),
  plan: z.string().optional(),
  /** By who bills them. */
  platforms: z.object({
    stripe: z.array(z.string()).optional(),
    app_store: z.array(z.string()).optional(),
  }),
});
export type SubscriptionStatus = z.infer<typeof SubscriptionStatus>;

/** A change of plan that is still to come. Times are seconds since the epoch. */
export const SubscriptionSchedule = z.object({
  scheduled: z.boolean(),
  plan: z.string(),
  targetPlan: z.string().optional(),
  /** "update" for a change to another plan; anything else is a cancellation. */
  reason: z.string(),
  currentPeriodEnd: z.number().nullish(),
  /** Counts when `currentPeriodEnd` is absent. */
  cancelAt: z.number().nullish(),
});
export type SubscriptionSchedule = z.infer<typeof SubscriptionSchedule>;

/** What was paid for one use of a service. */
export const BillingLogEntry = z.object({
  eventID: z.string(),
  /** The service's code, such as "SERVICE_LLM". */
  source: z.string().nullish(),
  /** The model or item that was used. */
  subject: z.string().nullish(),
  /** US dollars. */
  debitCredit: z.union([z.number(), z.string()]),
  createdAt: z.number(),
});
export type BillingLogEntry = z.infer<typeof BillingLogEntry>;

/** Something about each subject of each source. */
const bySubject = <Schema extends z.ZodType>(schema: Schema) =>
  z.record(z.string(), z.record(z.string(), schema));

export const BillingStatsReply = z.object({
  /** A sum for each day on which there was one. */
  items: z.array(z.object({ time: z.number(), totalCredit: z.union([z.number(), z.string()]) })),
  subjectTotals: bySubject(z.object({ totalCredit: z.union([z.number(), z.string()]) })),
});
export type BillingStatsReply = z.infer<typeof BillingStatsReply>;

export const MeteringStatsReply = z.object({
  total: z.object({ eventCount: z.number() }),
  subjectTotals: bySubject(z.object({ eventCount: z.number() })),
});
export type MeteringStatsReply = z.infer<typeof MeteringStatsReply>;
