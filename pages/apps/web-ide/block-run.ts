import { cell, type Readable, type Writable } from "#/base/cell";
import type { Disposable } from "#/base/lifetime";
import { storePerUser } from "#/pages/session/web-store";
import type { EnteredValues } from "../run-form/input-values";

type BlockRunState =
  | { readonly kind: "idle" }
  /** How much is done, from 0 to 100. */
  | { readonly kind: "running"; readonly progress: number }
  | { readonly kind: "failed"; readonly error: unknown };

interface RunOptions {
  readonly signal: AbortSignal;
  readonly onProgress: (progress: number) => void;
}

/** The runs of one subflow. They go on, and what has been entered for the next one stays, while something else shows. */
export class BlockRun implements Disposable {
  readonly state$: Readable<BlockRunState>;
  /** What the last run has given, if it hasn't failed. */
  readonly result$: Readable<unknown>;
  readonly entered$: Writable<EnteredValues> = cell<EnteredValues>(new Map());
  readonly isPanelOpen$: Writable<boolean> = cell(false);
  readonly view$: Writable<"input" | "output"> = cell("input");

  readonly #state$ = cell<BlockRunState>({ kind: "idle" });
  readonly #result$ = cell<unknown>(undefined);
  readonly #end = new AbortController();

  constructor() {
    this.state$ = this.#state$;
    this.result$ = this.#result$;
  }

  /** Never fails: the state tells. */
  async start(run: (options: RunOptions) => Promise<unknown>): Promise<void> {
    const { signal } = this.#end;
    const onProgress = (progress: number) => this.#state$.set({ kind: "running", progress });
    onProgress(0);
    try {
      const result = await run({ signal, onProgress });
      this.#result$.set(result);
      this.#state$.set({ kind: "idle" });
      if (result != null) this.view$.set("output");
    } catch (error) {
      if (signal.aborted) return;
      console.warn("[run panel] the block failed", error);
      this.#result$.set(undefined);
      this.view$.set("input"); // where it says why
      this.#state$.set({ kind: "failed", error });
    }
  }

  dispose(): void {
    this.#end.abort();
  }
}

/** One for each subflow of the user's projects. They outlive the page of their project. */
export class BlockRuns implements Disposable {
  readonly #runs = new Map<string, BlockRun>();

  of(projectId: string, manifestPath: string): BlockRun {
    const key = keyOf(projectId, manifestPath);
    const run = this.#runs.get(key) ?? new BlockRun();
    this.#runs.set(key, run);
    return run;
  }

  /** A subflow with another name keeps its runs, and the next one of its former name has none. */
  rename(projectId: string, oldPath: string, newPath: string): void {
    const run = this.#runs.get(keyOf(projectId, oldPath));
    this.forget(projectId, newPath);
    if (!run) return;
    this.#runs.delete(keyOf(projectId, oldPath));
    this.#runs.set(keyOf(projectId, newPath), run);
  }

  forget(projectId: string, manifestPath: string): void {
    const key = keyOf(projectId, manifestPath);
    this.#runs.get(key)?.dispose();
    this.#runs.delete(key);
  }

  dispose(): void {
    for (const run of this.#runs.values()) run.dispose();
  }
}

const keyOf = (projectId: string, manifestPath: string) => `${projectId} ${manifestPath}`;

export const blockRunsOf = storePerUser("blockRuns", () => new BlockRuns());
