import type { Disposable } from "#/base/lifetime";
import { sleep } from "#/base/sleep";
import { timeLimit } from "#/base/time-limit";

/** What does the work: a worker, or a foreign document. */
interface Helper<Question> extends Disposable {
  /** Its time begins then, so that a busy machine ends nothing that has hardly begun. */
  readonly ready?: Promise<void>;
  post(question: Question): void;
}

interface Hearing<Answer> {
  readonly answer: (answer: Answer) => void;
  readonly fail: (error: Error) => void;
}

type Open<Question, Answer> = (hearing: Hearing<Answer>) => Helper<Question>;

/** One that can't even begin by then never will. */
const longestStartMs = 60_000;
/** One that hasn't been asked for so long only takes memory. */
const restMs = 120_000;
/** After so many questions that have taken too long, those asked before the last are let go: there may be thousands like them. */
const mostSlow = 3;

interface Waiting {
  readonly ask: () => Promise<void>;
  readonly letGo: (reason: Error) => void;
}

/**
 * Answers questions out of the page's way, one at a time, and the newest first: whoever has asked the others may be gone. What
 * takes longer than its time is ended, with whatever kept it busy, and the next question finds a new helper.
 */
export class TimedWorker<Question, Answer> implements Disposable {
  readonly #open: Open<Question, Answer>;
  readonly #limitMs: number;
  readonly #waiting: Waiting[] = [];
  #isBusy = false;
  #helper: Helper<Question> | undefined;
  #asked: Hearing<Answer> | undefined;
  #rest: ReturnType<typeof setTimeout> | undefined;
  #slowCount = 0;
  /** How many were waiting when the question began that is being answered. */
  #olderCount = 0;

  constructor(open: Open<Question, Answer>, limitMs: number) {
    this.#open = open;
    this.#limitMs = limitMs;
  }

  /** Spares the first question the time that a helper needs to begin. */
  prepare(): void {
    this.#helper ??= this.#open({
      answer: (message) => this.#asked?.answer(message),
      fail: (error) => this.#asked?.fail(error),
    });
  }

  ask(question: Question, signal?: AbortSignal): Promise<Answer> {
    return new Promise((resolve, letGo) => {
      this.#waiting.push({ ask: () => this.#ask(question, signal).then(resolve, letGo), letGo });
      if (!this.#isBusy) void this.#askAll();
    });
  }

  dispose(): void {
    clearTimeout(this.#rest);
    this.#helper?.dispose();
    this.#helper = undefined;
  }

  async #askAll(): Promise<void> {
    this.#isBusy = true;
    for (let next = this.#waiting.pop(); next; next = this.#waiting.pop()) {
      this.#olderCount = this.#waiting.length;
      await next.ask();
    }
    this.#isBusy = false;
  }

  async #ask(question: Question, signal?: AbortSignal): Promise<Answer> {
    clearTimeout(this.#rest);
    signal?.throwIfAborted();
    this.prepare();
    const helper = this.#helper!;
    if (helper.ready) await Promise.race([helper.ready, sleep(longestStartMs)]);
    const limit = AbortSignal.any([timeLimit(this.#limitMs), ...(signal ? [signal] : [])]);
    try {
      const answer = await new Promise<Answer>((resolve, reject) => {
        limit.throwIfAborted();
        limit.addEventListener("abort", () => reject(limit.reason as Error));
        this.#asked = { answer: resolve, fail: reject };
        helper.post(question);
      });
      this.#rest = setTimeout(() => this.dispose(), restMs);
      return answer;
    } catch (error) {
      this.dispose();
      if ((error as Error).name === "TimeoutError") this.#noteSlow();
      throw error;
    }
  }

  #noteSlow(): void {
    if (++this.#slowCount % mostSlow > 0) return;
    for (const { letGo } of this.#waiting.splice(0, this.#olderCount))
      letGo(new Error("Too many others have taken too long"));
  }
}

/** What a worker sends first, to say that its script has loaded. */
export const isListening = "isListening";

/** Lets a worker of the browser answer: `workerHelper(() => new Worker(…))`. */
export function workerHelper<Question, Answer>(create: () => Worker): Open<Question, Answer> {
  return ({ answer, fail }) => {
    const worker = create();
    let fault: Error | undefined;
    const ready = new Promise<void>((resolve) => {
      worker.onmessage = ({ data }) => (data === isListening ? resolve() : answer(data as Answer));
      worker.onerror = ({ message }) => {
        fault = new Error(message || "The worker could not start");
        resolve();
        fail(fault);
      };
    });
    return {
      ready,
      post: (question) => (fault ? fail(fault) : worker.postMessage(question)),
      dispose: () => worker.terminate(),
    };
  };
}
