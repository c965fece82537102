/*
 * Answers questions about balance and spending from the wallets, always for the signed-in user.
 * The balance comes from the lots, page by page. The statistics and the log all start from
 * `chargesIn`, which cuts the charges to the period asked for; the statistics then group them by
 * day or by source and subject, so their totals agree for the same period.
 */
import { groupBy } from "#/base/group-by";
import type {
  AvailableBalance,
  BillingLogEntry,
  BillingStatsReply,
  MeteringStatsReply,
} from "#/contracts/billing";
import { cutPage } from "../http/page";
import { createRoutes, signedInUser } from "../http/routes";
import type { CloudRequest, CloudService } from "../service";
import { type Charge, exact, startOfDay } from "./charges";
import type { Wallets } from "./wallets";

const lotsPerPage = 3;
const chargesPerPage = 50;

/** Tells what the users have left, and what it went to. */
export function createUsageService(wallets: Wallets): CloudService {
  // `from` and `to` are names of query parameters, as the statistics and the log call them
  // differently.
  const chargesIn = (request: CloudRequest, from: string, to: string): Charge[] => {
    // Both ends belong to the period. A missing parameter counts as 0, and one that isn't a number
    // becomes NaN, with which no comparison holds, so nothing is found.
    const [begin, end] = [from, to].map((name) => Number(request.query.get(name)));
    return wallets
      .chargesOf(signedInUser(request).uid)
      .filter(({ createdAt }) => createdAt >= begin! && createdAt <= end!);
  };

  return createRoutes("usage", {
    "GET /v1/balance/available": (request) => {
      const lots = wallets.lotsOf(signedInUser(request).uid);
      const { data, next } = cutPage(lots, request.query.get("nextToken"), lotsPerPage);
      // The reply has the current credit as a string, whereas the wallets calculate with numbers.
      const items = data.map((lot) => ({ ...lot, currentCredit: String(lot.currentCredit) }));
      return { json: { items, nextToken: next } satisfies AvailableBalance };
    },

    "GET /v2/stats/billing": (request) => {
      const charges = chargesIn(request, "startTime", "endTime");
      // Days without a charge get no item, and a day that the period cuts through counts only with
      // the charges inside it.
      const days = [...groupBy(charges, ({ createdAt }) => startOfDay(createdAt))];
      const reply: BillingStatsReply = {
        items: days.map(([time, ofDay]) => ({ time, totalCredit: sum(ofDay) })),
        subjectTotals: bySubject(charges, (each) => ({ totalCredit: sum(each) })),
      };
      return { json: reply };
    },

    "GET /v2/stats/metering": (request) => {
      const charges = chargesIn(request, "startTime", "endTime");
      const reply: MeteringStatsReply = {
        total: { eventCount: charges.length },
        subjectTotals: bySubject(charges, ({ length }) => ({ eventCount: length })),
      };
      return { json: reply };
    },

    "GET /v1/logs/billing": (request) => {
      // Pages count from 1 and the log is cut by position: page 1 starts at 0, page 2 at 50.
      const before = (Number(request.query.get("page") ?? 1) - 1) * chargesPerPage;
      const { data } = cutPage(chargesIn(request, "from", "to"), String(before), chargesPerPage);
      return { json: { items: data satisfies BillingLogEntry[] } };
    },
  });
}

/**
 * Rounded once after adding, so 0.1 and 0.2 come to 0.3 without a binary remainder. No charges
 * give 0.
 */
const sum = (charges: readonly Charge[]) =>
  exact(charges.reduce((total, { debitCredit }) => total + debitCredit, 0));

/**
 * Gives an object of sources, each with an object of its subjects, and calls `total` once for the
 * charges of each pair. Grouping by source first keeps equal subjects of different sources apart.
 */
function bySubject<T>(charges: readonly Charge[], total: (charges: readonly Charge[]) => T) {
  const sources = [...groupBy(charges, ({ source }) => source)];
  return Object.fromEntries(
    sources.map(([source, ofSource]) => {
      const subjects = [...groupBy(ofSource, ({ subject }) => subject)];
      return [source, Object.fromEntries(subjects.map(([subject, each]) => [subject, total(each)]))];
    }),
  );
}
