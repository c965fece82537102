/*
 * Checks which lots summarizeBalance counts and how it adds them, and how CreditBalanceStore
 * shares, repeats and survives loads. The store gets fake services and a clock set by hand.
 * Balance requests return differing amounts, so the credit in the state tells which load it came
 * from.
 */
import { expect, test, vi } from "vitest";
import { type BalanceLot, summarizeBalance } from "./credit-balance";
import { CreditBalanceStore } from "./credit-balance-store";

const lot = (currentCredit: string | number, serviceScope?: string): BalanceLot => ({
  id: "lot",
  sourceType: "purchased",
  originalCredit: 1,
  currentCredit,
  serviceScope,
});

test("credits for one service alone are not counted", () => {
  const general = [undefined, "General ", "LLM", "image"];
  const special = ["Cloud Task", "cloud_task", "auth_link", "authorisation", "云任务"];
  // The special scopes go in first, so the result matches only if they are dropped and the others
  // keep their order and exact text, such as the space in "General ".
  const { items } = summarizeBalance({ items: [...special, ...general].map((scope) => lot(1, scope)) });
  expect(items.map(({ serviceScope }) => serviceScope)).toEqual(general);
});

test("credits are added up as they would be on paper, and what is no amount adds nothing", () => {
  // Floating point makes 0.1 + 0.2 into 0.30000000000000004, so "0.3" rules out plain addition.
  // "soon" adds nothing to the current credit, yet its lot still adds 1 to the original, hence
  // "3".
  const balance = { items: [lot("0.1"), lot(0.2), lot("soon")] };
  expect(summarizeBalance(balance).total).toEqual({ originalCredit: "3", currentCredit: "0.3" });
});

test("one load serves all who ask, unless somebody needs more than it brings; failures keep what is known", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  let time = 0;
  const asked: string[] = [];
  const broken = new Set<string>();
  let loads = 0;
  const answer = async <T>(what: string, value: T) => {
    asked.push(what);
    if (broken.has(what)) throw new Error(`no ${what}`);
    return value;
  };
  const subscription = { plans: ["ai_pro"], platforms: {} };
  const store = new CreditBalanceStore({
    fetchBalance: () => answer("balance", { items: [lot(++loads)] }),
    fetchSubscriptions: () => answer("plan", subscription),
    fetchSubscriptionSchedulers: () => answer("schedules", []),
    now: () => time,
  });
  // Empties the log first, so the result names just the requests that this run made, in their
  // order.
  const requests = async (run: () => Promise<unknown>) => {
    asked.length = 0;
    await run();
    return asked.join(" ");
  };

  // The clock stands still, so even the forced call joins the load under way: it would need to be
  // more than 100 ms old to be outdated.
  expect(
    await requests(() => Promise.all([store.refresh(), store.refresh(), store.refresh({ force: true })])),
  ).toBe("balance plan");
  expect(await requests(() => store.refresh())).toBe("");
  // The balance is still fresh, but schedules have never been loaded, so everything is asked for.
  // Afterwards the same call finds both and asks for nothing.
  expect(await requests(() => store.refresh({ includeSchedules: true }))).toBe("balance plan schedules");
  expect(await requests(() => store.refresh({ includeSchedules: true }))).toBe("");

  // At exactly 60 seconds the balance no longer counts as fresh, so the first call loads. The
  // second needs schedules, which that load doesn't bring, and starts another.
  time = 60_000;
  expect(
    await requests(() =>
      Promise.all([store.refresh(), store.refresh({ force: true, includeSchedules: true })]),
    ),
  ).toBe("balance plan balance plan schedules");
  // The second load is the one that counts.
  const total = { originalCredit: "1", currentCredit: "4" };
  const known = { total, lots: [lot(4)], subscription, schedules: [] };
  expect(store.$.state$.peek()).toEqual({ status: "ready", ...known });

  broken.add("balance");
  await store.refresh({ force: true });
  // The plan alone is enough for "ready"; error speaks of the balance, whose last value stays.
  expect(store.$.state$.peek()).toEqual({ status: "ready", error: new Error("no balance"), ...known });
  broken.add("plan");
  // A balance that could not be loaded isn't fresh, however early it is.
  await store.refresh({ force: true });
  // Schedules weren't asked for here and so can't count as a success, which leaves "error" beside
  // the values known before.
  expect(store.$.state$.peek()).toEqual({ status: "error", error: new Error("no balance"), ...known });
  store.dispose();
});

test("a load that began before somebody has paid is no answer to them", async () => {
  let time = 0;
  const balances = [1, 21];
  const store = new CreditBalanceStore({
    fetchBalance: async () => ({ items: [lot(balances.shift()!)] }),
    fetchSubscriptions: async () => ({ plans: [], platforms: {} }),
    now: () => time,
  });
  const credits = () => store.$.state$.peek().total?.currentCredit;
  // The early caller waits until no load is left, not just for its own. The forced call at 1000 ms
  // finds that load outdated and starts a second one, so both callers see 21.
  const early = store.refresh().then(credits);
  time = 1000;
  const late = store.refresh({ force: true }).then(credits);
  expect(await Promise.all([early, late])).toEqual(["21", "21"]);
  store.dispose();
});
