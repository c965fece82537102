import { fetchAllPages } from "#/base/paged-fetch";
import {
  either,
  entriesReader,
  numberOf,
  otherwise,
  type Read,
  recordReader,
  textOf,
  timeOf,
} from "#/base/read-fields";
import { backendEndpoints } from "#/pages/client/endpoints";
import { fetchJson } from "#/pages/client/request";

/** US dollars, as a number or as a decimal text. */
export const amountOf = otherwise(either(numberOf, textOf), 0);

/** Credits from one source. Only those of general scope are spendable on everything. */
export type BalanceLot = Read<typeof readLot>;
const readLot = recordReader({
  id: otherwise(textOf, ""),
  serviceScope: textOf,
  sourceType: otherwise(textOf, ""),
  originalCredit: amountOf,
  currentCredit: amountOf,
  /** Milliseconds since the epoch; absent for credits that stay. */
  expiresAt: timeOf,
});

/** `nextToken` asks for the next page; the last one has none. */
const readBalance = recordReader({ items: entriesReader(readLot), nextToken: textOf });
export type AvailableBalance = Pick<Read<typeof readBalance>, "items">;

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
    const page = await fetchJson(url, readBalance);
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

/** Credits may be meant for one service only, such as cloud tasks. */
function isGeneralScope(scope: BalanceLot["serviceScope"]): boolean {
  const name = (scope ?? "").toLowerCase().replaceAll(/[\s_-]/g, "");
  return !/auth|link|cloud|授权|链接|云任务/.test(name);
}
