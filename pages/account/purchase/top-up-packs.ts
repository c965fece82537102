import type { PageTextKey } from "#/texts/page-texts";

export interface TopUpPack {
  /** What it costs, and the credits that it brings. */
  readonly dollars: number;
  /** What the checkout calls it. */
  readonly priceCode: string;
  readonly title: PageTextKey;
  readonly description: PageTextKey;
  /** What it is good for in the chat. */
  readonly use: PageTextKey;
}

/** The credits that one can buy at once. */
export const topUpPacks: readonly [TopUpPack, ...TopUpPack[]] = [
  {
    dollars: 5,
    priceCode: "5_USD",
    title: "billing.purchaseDialog.topupStarterTitle",
    description: "billing.purchaseDialog.topupStarterDescription",
    use: "chatError.paymentDialog.topupDescriptions.starter",
  },
  {
    dollars: 20,
    priceCode: "20_USD",
    title: "billing.purchaseDialog.topupBoostTitle",
    description: "billing.purchaseDialog.topupBoostDescription",
    use: "chatError.paymentDialog.topupDescriptions.boost",
  },
  {
    dollars: 100,
    priceCode: "100_USD",
    title: "billing.purchaseDialog.topupReserveTitle",
    description: "billing.purchaseDialog.topupReserveDescription",
    use: "chatError.paymentDialog.topupDescriptions.ultra",
  },
];
