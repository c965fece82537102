import type { Disposable } from "#/base/lifetime";
import { LruMap } from "#/base/lru-map";
import { oncePerObject } from "#/base/once-per-object";
import { TimedWorker, workerHelper } from "#/pages/client/timed-worker";
import type { JsonSchema } from "../handle-definition";
import type { SchemaAnswer, SchemaQuestion } from "./check-by-schema";

type Ask = (question: SchemaQuestion) => Promise<SchemaAnswer>;

/** Long enough for any honest schema; a pattern that takes longer may take for ever. */
const limitMs = 1000;

const keyOf = oncePerObject((schema: JsonSchema) => JSON.stringify(schema));

/** Checks values by their JSON schemas, out of the page's way. */
export class SchemaChecks implements Disposable {
  readonly #ask: Ask;
  readonly #worker: Disposable | undefined;
  /** Schemas that have taken too long. Asking for them again would only keep the others waiting. */
  readonly #slow = new LruMap<string, true>(100);

  constructor(ask?: Ask) {
    if (ask) this.#ask = ask;
    else {
      const worker = new TimedWorker<SchemaQuestion, SchemaAnswer>(
        workerHelper(
          () => new Worker(new URL("./check-by-schema.worker.ts", import.meta.url), { type: "module" }),
        ),
        limitMs,
      );
      this.#worker = worker;
      this.#ask = (question) => worker.ask(question);
    }
  }

  /** Answers no fault where none could be found in time: whoever runs the flow checks again. */
  async check(question: SchemaQuestion): Promise<SchemaAnswer> {
    const key = keyOf(question.schema);
    if (this.#slow.has(key)) return {};
    try {
      return await this.#ask(question);
    } catch (error) {
      if ((error as Error).name === "TimeoutError") this.#slow.set(key, true);
      console.warn("[schema] a value could not be checked", error);
      return {};
    }
  }

  dispose(): void {
    this.#worker?.dispose();
  }
}
