import { cell, type Readable } from "#/base/cell";
import { errorMessageOf } from "#/base/error-message";
import { LatestRequest } from "#/base/latest-request";
import type { Disposable } from "#/base/lifetime";
import {
  fetchSubscriptions,
  fetchSubscriptionSchedulers,
  type SubscriptionSchedule,
  type SubscriptionStatus,
} from "#/pages/client/subscriptions";
import { storePerUser } from "#/pages/session/web-store";
import { type CreditTotal, fetchAllAvailableBalance, summarizeBalance } from "./credit-balance";

export interface CreditBalanceState {
  /** "error" when nothing at all could be loaded. */
  readonly status: "idle" | "loading" | "ready" | "error";
  /** Why the balance could not be loaded; the rest may have been. */
  readonly error?: string;
  readonly total?: CreditTotal;
  readonly subscription?: SubscriptionStatus;
  /** Changes of plan that are to come, once a refresh has included them. */
  readonly schedules: readonly SubscriptionSchedule[];
}

interface RefreshOptions {
  /** Asks again, however fresh the balance is. */
  readonly force?: boolean;
  readonly includeSchedules?: boolean;
}

const freshMs = 60_000;

const online = {
  fetchBalance: fetchAllAvailableBalance,
  fetchSubscriptions,
  fetchSubscriptionSchedulers,
  now: Date.now,
};

/** The credits, the plan and the coming changes of plan of one account. What fails to load keeps its last value. */
export class CreditBalanceStore implements Disposable {
  readonly $: { readonly state$: Readable<CreditBalanceState> };

  readonly #state$ = cell<CreditBalanceState>({ status: "idle", schedules: [] });
  readonly #service: typeof online;
  readonly #loads = new LatestRequest();
  #loading: { readonly includesSchedules: boolean; readonly done: Promise<void> } | undefined;
  #balanceLoadedAt = -Infinity;
  #schedulesLoaded = false;

  constructor(service: Partial<typeof online> = {}) {
    this.#service = { ...online, ...service };
    this.$ = { state$: this.#state$ };
  }

  /** Loads anew what isn't fresh, together with whoever else asks for it. Never fails: the state tells. */
  async refresh({ force = false, includeSchedules = false }: RefreshOptions = {}): Promise<void> {
    const isFresh = this.#service.now() - this.#balanceLoadedAt < freshMs;
    if (!force && isFresh && (this.#schedulesLoaded || !includeSchedules)) return;
    if (!this.#loading || (includeSchedules && !this.#loading.includesSchedules)) {
      const loading = { includesSchedules: includeSchedules, done: this.#load(includeSchedules) };
      this.#loading = loading;
      void loading.done.then(() => {
        if (this.#loading === loading) this.#loading = undefined;
      });
    }
    await this.#loading.done;
  }

  dispose(): void {
    this.#loads.dispose();
  }

  async #load(includeSchedules: boolean): Promise<void> {
    this.#state$.set({ ...this.#state$.peek(), status: "loading", error: undefined });
    const { fetchBalance, fetchSubscriptions, fetchSubscriptionSchedulers, now } = this.#service;
    await this.#loads.run(
      () =>
        Promise.allSettled([
          fetchBalance(),
          fetchSubscriptions(),
          includeSchedules ? fetchSubscriptionSchedulers() : undefined,
        ]),
      (answers) => {
        const balance = valueOf(answers[0], "Failed to load credit balance");
        const subscription = valueOf(answers[1], "Failed to load subscription status");
        const schedules = valueOf(answers[2], "Failed to load subscription schedules");
        if (balance) this.#balanceLoadedAt = now();
        if (schedules) this.#schedulesLoaded = true;
        const former = this.#state$.peek();
        this.#state$.set({
          status: balance || subscription || schedules ? "ready" : "error",
          error: answers[0].status === "rejected" ? errorMessageOf(answers[0].reason) : undefined,
          total: balance ? summarizeBalance(balance).total : former.total,
          subscription: subscription ?? former.subscription,
          schedules: schedules ?? former.schedules,
        });
      },
    );
  }
}

export const creditBalanceStoreOf = storePerUser("creditBalanceStore", () => new CreditBalanceStore());

function valueOf<T>(answer: PromiseSettledResult<T>, failure: string): T | undefined {
  if (answer.status === "fulfilled") return answer.value;
  console.error(failure, answer.reason);
  return undefined;
}
