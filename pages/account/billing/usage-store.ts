/*
 * Loads what credits were spent on in the last 7 or 30 days and publishes it as observable state.
 * load() marks the state as loading, sends three requests together and merges whatever succeeded,
 * filling gaps from earlier values of the same period. Loads go through one LatestRequest, so that
 * a newer one replaces one still under way. Callers read the outcome, failures included, from the
 * state.
 */
import { cell, type Readable } from "#/base/cell";
import { LatestRequest } from "#/base/latest-request";
import type { Disposable } from "#/base/lifetime";
import type { Reader } from "#/base/read-fields";
import { backendEndpoints } from "#/pages/client/endpoints";
import { fetchJson } from "#/pages/client/request";
import { storePerUser } from "#/pages/session/web-store";
import { readCharges, readMetering, readSpend, type Usage } from "./usage-figures";

export const billingPeriodDays = [7, 30] as const;
type Period = (typeof billingPeriodDays)[number];

interface UsageState {
  /** The period that was asked for last. What is known may still be of another one, which it names. */
  readonly period: Period;
  readonly usage?: Usage;
  readonly isLoading: boolean;
  /** Why something of it could not be loaded. */
  readonly error?: unknown;
}

const dayMs = 24 * 3600 * 1000;

/** What one user's credits went to. */
export class UsageStore implements Disposable {
  readonly $: { readonly state$: Readable<UsageState> };

  readonly #state$ = cell<UsageState>({ period: 30, isLoading: false });
  readonly #ask: typeof fetchJson;
  readonly #loads = new LatestRequest();

  constructor(ask: typeof fetchJson = fetchJson) {
    this.$ = { state$: this.#state$ };
    this.#ask = ask;
  }

  /** Never fails: the state tells. What can't be loaded again stays as it was, unless it is of another period. */
  async load(period = this.#state$.peek().period): Promise<void> {
    // The new period shows at once, while the former usage and error stay until answers arrive.
    this.#state$.set({ ...this.#state$.peek(), period, isLoading: true });
    await this.#loads.run(
      (signal) => this.#fetch(period, signal),
      (answers) => {
        const [spend, metering, logs] = answers;
        // Only the first failure, in the order spend, metering, logs, is logged and kept as the
        // error.
        const failure = answers.find((answer) => answer.status === "rejected");
        if (failure) console.error("[billing] not all of the usage could be loaded", failure.reason);
        const isKnown = answers.some(({ status }) => status === "fulfilled");
        const { usage: former } = this.#state$.peek();
        // Gaps may be filled only from the same period: if spend fails on a change from 30 to 7
        // days, it becomes undefined instead of showing the sum of 30 days under 7.
        const kept = former?.days === period ? former : undefined;
        const usage = {
          days: period,
          spend: valueOf(spend) ?? kept?.spend,
          metering: valueOf(metering) ?? kept?.metering,
          logs: valueOf(logs)?.items ?? kept?.logs,
        };
        // When all three fail, the former usage stays whole with its own days, so period can be 7
        // beside usage of 30. With no former usage, an object that holds just the days is set.
        this.#state$.set({
          period,
          isLoading: false,
          usage: isKnown ? usage : (former ?? usage),
          error: failure?.reason,
        });
      },
    );
  }

  dispose(): void {
    this.#loads.dispose();
  }

  #fetch(period: Period, signal: AbortSignal) {
    // One clock reading serves all three requests, so they cover the same span, counted back in
    // blocks of 24 hours and not from midnight.
    const endTime = Date.now();
    const startTime = endTime - period * dayMs;
    const daily = `granularity=daily&startTime=${startTime}&endTime=${endTime}`;
    const ask = <T>(path: string, read: Reader<T>) =>
      this.#ask(backendEndpoints.insightServerURL + path, read, { signal });
    // allSettled keeps one failure from discarding the other answers. Their order must match the
    // destructuring in load().
    return Promise.allSettled([
      ask(`/v2/stats/billing?${daily}`, readSpend),
      ask(`/v2/stats/metering?${daily}`, readMetering),
      ask(`/v1/logs/billing?from=${startTime}&to=${endTime}&page=1`, readCharges),
    ]);
  }
}

export const usageStoreOf = storePerUser("usageStore", () => new UsageStore());

const valueOf = <T>(answer: PromiseSettledResult<T>) =>
  answer.status === "fulfilled" ? answer.value : undefined;
