import { fetchAllPages } from "#/base/paged-fetch";
import type { AvailableBalance, BalanceLot } from "#/contracts/billing";
import { backendEndpoints } from "#/pages/client/endpoints";
import { unread } from "#/pages/client/records/unread";
import { fetchJson } from "#/pages/client/request";

/** Sums in US dollars, as decimal texts. */
export interface CreditTotal {
  readonly originalCredit: string;
  readonly currentCredit: string;
}

interface CreditSummary {
  /** The lots that count. */
  readonly items: readonly BalanceLot[];
  readonly total: CreditTotal;
}

/** Where the account's credits come from, and what is left of each. */
export async function fetchAllAvailableBalance(): Promise<AvailableBalance> {
  const items = await fetchAllPages(async (token?: string) => {
    const query = token ? `?${new URLSearchParams({ nextToken: token })}` : "";
    const url = `${backendEndpoints.insightServerURL}/v1/balance/available${query}`;
    const page = await fetchJson(url, unread<AvailableBalance>);
    return { items: page.items, next: page.nextToken };
  });
  return { items };
}

/** Adds up the credits that can be spent on everything. */
export function summarizeBalance({ items }: AvailableBalance): CreditSummary {
  const general = items.filter((lot) => isGeneralScope(lot.serviceScope));
  const sum = (amount: "originalCredit" | "currentCredit") => {
    const amounts = general.map((lot) => Number(lot[amount])).filter(Number.isFinite);
    const exact = amounts.reduce((total, each) => total + each, 0);
    return String(Math.round(exact * 1e10) / 1e10); // without the traces of binary fractions
  };
  return {
    items: general,
    total: { originalCredit: sum("originalCredit"), currentCredit: sum("currentCredit") },
  };
}

export function hasAvailableCredits(balance: AvailableBalance): boolean {
  return Number(summarizeBalance(balance).total.currentCredit) > 0;
}

/** Credits may be meant for one service only, such as cloud tasks. */
function isGeneralScope(scope: BalanceLot["serviceScope"]): boolean {
  const name = (scope ?? "").toLowerCase().replaceAll(/[\s_-]/g, "");
  return !/auth|link|cloud|授权|链接|云任务/.test(name);
}
