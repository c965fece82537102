interface WaitingTask {
  start(): Promise<void>;
  fail(error: Error): void;
}

/** Runs asynchronous tasks at most `concurrency` at a time, in the order of their arrival unless the newest goes first. */
export class TaskQueue {
  readonly #concurrency: number;
  readonly #newestFirst: boolean;
  readonly #waiting: WaitingTask[] = [];
  #running = 0;

  constructor(concurrency = 1, { newestFirst = false } = {}) {
    this.#concurrency = concurrency;
    this.#newestFirst = newestFirst;
  }

  /** The number of tasks that wait. */
  get size(): number {
    return this.#waiting.length;
  }

  get activeCount(): number {
    return this.#running;
  }

  enqueue<T>(task: () => Promise<T> | T): Promise<T> {
    return new Promise((resolve, reject) => {
      const start = async () => {
        try {
          resolve(await task());
        } catch (error) {
          console.error("Task execution error:", error);
          reject(error as Error);
        }
      };
      this.#waiting.push({ start, fail: reject });
      this.#process();
    });
  }

  /** Fails every task that waits; those that run go on. */
  clear(): void {
    for (const task of this.#waiting.splice(0)) task.fail(new Error("Queue cleared"));
  }

  #process(): void {
    while (this.#running < this.#concurrency) {
      const task = this.#newestFirst ? this.#waiting.pop() : this.#waiting.shift();
      if (!task) return;
      this.#running++;
      void task.start().finally(() => {
        this.#running--;
        this.#process();
      });
    }
  }
}
