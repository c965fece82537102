/*
 * Drives the purchase modal with a stubbed network, window.open and balance store, and reads from
 * the opened addresses what was asked for. It goes through the three top-up packs in turn, then
 * through a subscription that appears after the modal has loaded.
 */
import { fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import { CreditBalanceStore } from "../credit-balance-store";
import { CreditPurchaseModal } from "./credit-purchase-modal";

afterEach(() => {
  leaveUser();
});

test("each pack is paid at its own price, and a plan that was bought elsewhere meanwhile isn't paid again", async () => {
  const restore = replaceDeployment({ endpoints: { PROD: { consoleServerURL: "https://console.test" } } });
  // Puts the price it was asked for into the address it answers with, so the address opened later
  // tells which pack was paid.
  vi.stubGlobal("fetch", async (url: string) =>
    Response.json({ data: `https://pay.test/${new URL(url).searchParams.get("price")}` }),
  );
  const open = vi.fn<(address: string) => void>();
  vi.stubGlobal("open", open);
  // Read anew at each fetchSubscriptions, so assigning it later plays a purchase made elsewhere.
  let plans: readonly string[] = [];
  const creditBalanceStore = new CreditBalanceStore({
    fetchBalance: async () => ({ items: [] }),
    fetchSubscriptions: async () => ({ plans: [...plans], plan: undefined, platforms: {} }),
    fetchSubscriptionSchedulers: async () => [],
  });
  await renderForUser(<CreditPurchaseModal onClose={() => {}} />, { creditBalanceStore });

  const packs = await screen.findAllByRole("button", { name: "Top up" });
  for (const [index, price] of ["5_USD", "20_USD", "100_USD"].entries()) {
    fireEvent.click(packs[index]!);
    await waitFor(() => expect(open.mock.calls[index]?.[0]).toBe(`https://pay.test/${price}`));
    await waitFor(() => expect(packs.every((pack) => !(pack as HTMLButtonElement).disabled)).toBe(true));
  }

  const subscribe = await screen.findByRole("button", { name: "Subscribe to Pro" });
  plans = ["ai_pro"];
  fireEvent.click(subscribe);
  await screen.findByRole("button", { name: "Current plan" });
  // Still the three calls of the packs: the click on subscribe refreshed, found the plan and
  // opened nothing.
  expect(open).toHaveBeenCalledTimes(3);
  restore();
});
