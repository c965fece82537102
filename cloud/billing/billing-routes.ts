/*
 * Credits are bought in two steps: a signed-in request stores who pays how much under a random id
 * and gets a page's address back, then the post from that page completes the purchase from what
 * was stored. The portal for changing a plan works with such an id too, while the page that sells
 * a plan takes everything from its query. Purchased credits go straight to the wallets; plans go
 * through the subscriptions, which book their monthly credits themselves.
 */
import { randomUUID } from "node:crypto";
import { z } from "zod";
import { SubscriptionSchedule, type SubscriptionStatus } from "#/contracts/billing";
import type { Accounts } from "../accounts/accounts";
import { HttpError } from "../http/http-error";
import { type RouteTable, signedInUser } from "../http/routes";
import type { CloudContext, CloudRequest } from "../service";
import { paymentPage, planButtons, thankYouPage } from "./payment-pages";
import { planOffers, type Subscriptions } from "./subscriptions";
import type { Wallets } from "./wallets";

/** What is about to be paid in the browser, which may be signed in as somebody else. */
interface Checkout {
  readonly uid: string;
  readonly dollars: number;
  /** Where the browser goes on afterwards. */
  readonly redirect: string | null;
}

/** Sells credits and plans: a part of the console server. */
export function billingRoutes(
  { state, control, settings }: CloudContext,
  accounts: Accounts,
  wallets: Wallets,
  subscriptions: Subscriptions,
): RouteTable {
  // Keyed by the random id in the page's address, which is all that the later requests bring
  // along.
  const checkouts = state.collection<Checkout>("checkouts");
  const portals = state.collection<string>("portals");
  const address = settings.endpoints.PROD.consoleServerURL;
  const success = (data: unknown) => ({ json: { success: true, data } });

  control.fault(
    "billing",
    z.strictObject({
      /** One user's id; all users without it. */
      user: z.string().optional(),
      /** What is left to them, in dollars. */
      credits: z.number().nonnegative().optional(),
      /** How often they have paid for something. */
      charges: z.int().nonnegative().optional(),
      plans: z.array(z.string()).optional(),
      schedules: z.array(SubscriptionSchedule).optional(),
    }),
    ({ user, credits, charges, ...plan }) => {
      // Without a user, the state is applied to everybody known at this moment; users created
      // later aren't affected.
      for (const uid of user === undefined ? accounts.users.map((each) => each.uid) : [user]) {
        if (credits !== undefined) wallets.setCredits(uid, credits);
        if (charges !== undefined) wallets.inventCharges(uid, charges);
        // `plan` holds just those of `plans` and `schedules` that were given, and `set` merges
        // them, so what was left out stays as it is.
        subscriptions.set(uid, plan);
      }
    },
  );

  // Serves stored checkouts and portals as well as the fixed offers, so an unknown plan ends in
  // the same 404 as a used-up checkout.
  const find = <T>(records: Map<string, T>, id: string): T => {
    const record = records.get(id);
    if (!record) throw new HttpError(404, "This page has ended", "NOT_FOUND");
    return record;
  };
  // The user named in the query comes first, as the browser may be signed in as another one. A
  // missing or unknown id falls back to whoever is signed in.
  const subscriberOf = (request: CloudRequest) => {
    const user = accounts.find(request.query.get("user_id") ?? "") ?? signedInUser(request);
    return user.uid;
  };
  const offerOf = (request: CloudRequest) => {
    const plan = request.query.get("plan") ?? "";
    return { plan, ...find(planOffers, plan) };
  };

  return {
    "GET /api/user/subscriptions": (request) => {
      const { plans } = subscriptions.of(signedInUser(request).uid);
      return success({ plans: [...plans], platforms: { stripe: [...plans] } } satisfies SubscriptionStatus);
    },
    "GET /api/user/subscriptions/schedulers": (request) =>
      success(subscriptions.of(signedInUser(request).uid).schedules),
    "GET /api/stripe/portal": (request) => {
      const id = randomUUID();
      // Unlike a checkout, this entry stays after a post, so several changes can be made from one
      // open portal page.
      portals.set(id, signedInUser(request).uid);
      return success(`${address}/portal/${id}`);
    },
    "GET /api/user/web_top_up_url": (request) => {
      // Takes whole dollars only: "20_USD" gives 20. A missing price or "4.5_USD" becomes NaN and
      // "0_USD" becomes 0, and all of these are refused below.
      const dollars = Number(/^(\d+)_USD$/.exec(request.query.get("price") ?? "")?.[1]);
      if (!dollars) throw new HttpError(400, "There is no such price", "BAD_REQUEST");
      const id = randomUUID();
      checkouts.set(id, { uid: signedInUser(request).uid, dollars, redirect: request.query.get("redirect") });
      return success(`${address}/checkout/${id}`);
    },

    // What follows is opened in the browser.
    "GET /checkout/:id": (request, id) => paymentPage(request, "credits", find(checkouts, id).dollars),
    "POST /checkout/:id": (request, id) => {
      const { uid, dollars, redirect } = find(checkouts, id);
      // Gone before the credits are added, so sending the form again finds nothing and can't add
      // them twice.
      checkouts.delete(id);
      const [plan = ""] = subscriptions.of(uid).plans;
      // The plan held at the time of payment decides the extra: 20 dollars bring 20 credits
      // without a plan, 22 with `ai_pro` and 24 with `ai_max`. They get no expiry.
      wallets.addCredits(uid, "purchased", dollars * (1 + (planOffers.get(plan)?.extra ?? 0)));
      return thankYouPage(request, redirect);
    },
    "GET /api/user/subscriptions/page": (request) => {
      const { name, dollars } = offerOf(request);
      return paymentPage(request, "plan", dollars, name);
    },
    "POST /api/user/subscriptions/page": (request) => {
      // An offer that costs less than the current plan is only scheduled here, and starts when the
      // paid month is over.
      subscriptions.change(subscriberOf(request), offerOf(request).plan);
      return thankYouPage(request, request.query.get("redirect"));
    },
    "GET /portal/:id": (request, id) => planButtons(request, subscriptions.of(find(portals, id))),
    "POST /portal/:id": async (request, id) => {
      const uid = find(portals, id);
      const plan = new URLSearchParams((await request.bytes()).toString()).get("plan");
      // The cancel button sends an empty value, which `||` turns into undefined, the sign for no
      // plan; `??` would let the empty string through.
      subscriptions.change(uid, plan || undefined);
      return planButtons(request, subscriptions.of(uid));
    },
  };
}
