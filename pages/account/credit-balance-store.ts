import { cell, type Readable } from "#/base/cell";
import { isRecent } from "#/base/is-recent";
import { LatestRequest } from "#/base/latest-request";
import type { Disposable } from "#/base/lifetime";
import {
  fetchSubscriptions,
  fetchSubscriptionSchedulers,
  type SubscriptionSchedule,
  type SubscriptionStatus,
} from "#/pages/client/subscriptions";
import { storePerUser } from "#/pages/session/web-store";
import {
  type BalanceLot,
  type CreditTotal,
  fetchAllAvailableBalance,
  summarizeBalance,
} from "./credit-balance";
import { clearPaymentRecoveryPending, isPaymentRecoveryPending } from "./purchase/payment-recovery";

export interface CreditBalanceState {
  /** "error" when nothing at all could be loaded. */
  readonly status: "idle" | "loading" | "ready" | "error";
  /** Why the balance could not be loaded; the rest may have been. */
  readonly error?: unknown;
  readonly total?: CreditTotal;
  /** Where the credits come from. */
  readonly lots?: readonly BalanceLot[];
  readonly subscription?: SubscriptionStatus;
  /** Changes of plan that are to come, once a refresh has included them. */
  readonly schedules: readonly SubscriptionSchedule[];
}

interface RefreshOptions {
  /** Asks again, however fresh the balance is. */
  readonly force?: boolean;
  readonly includeSchedules?: boolean;
}

interface Load {
  readonly beganAt: number;
  readonly includesSchedules: boolean;
  readonly done: Promise<void>;
}

const freshMs = 60_000;
const momentMs = 100;

const online = {
  fetchBalance: fetchAllAvailableBalance,
  fetchSubscriptions,
  fetchSubscriptionSchedulers,
  isPaymentPending: isPaymentRecoveryPending,
  now: Date.now,
};

/** The credits, the plan and the coming changes of plan of one account. What fails to load keeps its last value. */
export class CreditBalanceStore implements Disposable {
  readonly $: { readonly state$: Readable<CreditBalanceState> };

  readonly #state$ = cell<CreditBalanceState>({ status: "idle", schedules: [] });
  readonly #service: typeof online;
  readonly #loads = new LatestRequest();
  #loading: Load | undefined;
  #balanceLoadedAt = -Infinity;
  #schedulesLoaded = false;

  constructor(service: Partial<typeof online> = {}) {
    this.#service = { ...online, ...service };
    this.$ = { state$: this.#state$ };
  }

  /** Loads anew what isn't fresh, together with whoever else asks for it. Never fails: the state tells. */
  async refresh({ force = false, includeSchedules = false }: RefreshOptions = {}): Promise<void> {
    const now = this.#service.now();
    const isFresh = isRecent(this.#balanceLoadedAt, freshMs, now) && !this.#service.isPaymentPending();
    if (!force && isFresh && (this.#schedulesLoaded || !includeSchedules)) return;
    const underWay = this.#loading;
    // Somebody may have paid since it began.
    const isOutdated = force && underWay && now - underWay.beganAt > momentMs;
    if (!underWay || isOutdated || (includeSchedules && !underWay.includesSchedules)) {
      const includesSchedules = includeSchedules || !!underWay?.includesSchedules;
      const loading = { beganAt: now, includesSchedules, done: this.#load(includesSchedules) };
      this.#loading = loading;
      void loading.done.then(() => {
        if (this.#loading === loading) this.#loading = undefined;
      });
    }
    while (this.#loading) await this.#loading.done; // a newer one may have taken its place
  }

  dispose(): void {
    this.#loads.dispose();
  }

  async #load(includeSchedules: boolean): Promise<void> {
    this.#state$.set({ ...this.#state$.peek(), status: "loading" });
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
        const known = balance && summarizeBalance(balance);
        if (Number(known?.total.currentCredit) > 0) clearPaymentRecoveryPending();
        this.#state$.set({
          status: balance || subscription || schedules ? "ready" : "error",
          error: answers[0].status === "rejected" ? answers[0].reason : undefined,
          total: known?.total ?? former.total,
          lots: known?.items ?? former.lots,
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
