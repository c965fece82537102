import { randomUUID } from "node:crypto";
import { z } from "zod";
import { SubscriptionSchedule, type SubscriptionStatus } from "#/contracts/billing";
import type { Accounts } from "../accounts/accounts";
import { HttpError } from "../http/http-error";
import { type RouteTable, signedInUser } from "../http/routes";
import { browserLanguage, smallPage } from "../http/small-page";
import { inLanguage } from "../localized";
import type { CloudContext, CloudRequest } from "../service";
import type { Wallets } from "./wallets";

/** Credits that are about to be bought in the browser, which may be signed in as somebody else. */
interface Checkout {
  readonly uid: string;
  readonly dollars: number;
}

const texts = {
  buy: { en: "Buy credits", zh: "购买额度" },
  hint: { en: "No money changes hands on your own machine.", zh: "本机上的云服务不会真的扣款。" },
  pay: { en: "Pay", zh: "支付" },
  paid: { en: "Thank you", zh: "谢谢" },
  goBack: { en: "The credits are yours. Go back to ZAVIK.", zh: "额度已到账，请返回 ZAVIK。" },
  plans: { en: "Plans", zh: "订阅方案" },
  portal: { en: "Your payments", zh: "付款管理" },
};

/** Sells credits and plans: a part of the console server. */
export function billingRoutes(
  { state, control, settings }: CloudContext,
  accounts: Accounts,
  wallets: Wallets,
): RouteTable {
  const checkouts = state.collection<Checkout>("checkouts");
  const address = settings.endpoints.PROD.consoleServerURL;
  const success = (data: unknown) => ({ json: { success: true, data } });

  control.fault(
    "billing",
    z.strictObject({
      /** One user's id; all users without it. */
      user: z.string().optional(),
      /** What is left to them, in dollars. */
      credits: z.number().nonnegative().optional(),
      plans: z.array(z.string()).optional(),
      schedules: z.array(SubscriptionSchedule).optional(),
    }),
    ({ user, credits, ...plan }) => {
      for (const uid of user === undefined ? accounts.users.map((each) => each.uid) : [user]) {
        if (credits !== undefined) wallets.setCredits(uid, credits);
        wallets.setPlan(uid, plan);
      }
    },
  );

  const findCheckout = (id: string): Checkout => {
    const checkout = checkouts.get(id);
    if (!checkout) throw new HttpError(404, "This checkout has ended", "NOT_FOUND");
    return checkout;
  };
  const page = (request: CloudRequest, title: keyof typeof texts, content: string) =>
    smallPage(request, inLanguage(texts[title], browserLanguage(request)), content);
  const hint = (request: CloudRequest, text: keyof typeof texts) =>
    `<p>${inLanguage(texts[text], browserLanguage(request))}</p>`;

  return {
    "GET /api/user/subscriptions": (request) => {
      const { plans } = wallets.planOf(signedInUser(request).uid);
      return success({ plans: [...plans], platforms: { stripe: [...plans] } } satisfies SubscriptionStatus);
    },
    "GET /api/user/subscriptions/schedulers": (request) =>
      success(wallets.planOf(signedInUser(request).uid).schedules),
    "GET /api/stripe/portal": () => success(`${address}/portal`),
    "GET /api/user/web_top_up_url": (request) => {
      const dollars = Number(/^(\d+)_USD$/.exec(request.query.get("price") ?? "")?.[1]);
      if (!dollars) throw new HttpError(400, "There is no such price", "BAD_REQUEST");
      const id = randomUUID();
      checkouts.set(id, { uid: signedInUser(request).uid, dollars });
      return success(`${address}/checkout/${id}`);
    },

    // What follows is opened in the browser.
    "GET /api/user/subscriptions/page": (request) => page(request, "plans", hint(request, "hint")),
    "GET /portal": (request) => page(request, "portal", hint(request, "hint")),
    "GET /checkout/:id": (request, id) => {
      const pay = `${inLanguage(texts.pay, browserLanguage(request))} $${findCheckout(id).dollars}`;
      const form = `<form method="post"><button class="primary">${pay}</button></form>`;
      return page(request, "buy", hint(request, "hint") + form);
    },
    "POST /checkout/:id": (request, id) => {
      const { uid, dollars } = findCheckout(id);
      checkouts.delete(id);
      wallets.buyCredits(uid, dollars);
      return page(request, "paid", hint(request, "goBack"));
    },
  };
}
