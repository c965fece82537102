import { deriveWritable, type Writable } from "#/base/cell";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import type { Disposable } from "#/base/lifetime";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import { workspacePath } from "#/pages/client/workspace-paths";
import type { ProjectStore } from "../project/project-store";

const path = workspacePath(".zavik", ".storage.json");
const brokenPath = workspacePath(".zavik", ".storage.broken.json");
const saveDelayMs = 100;

/** What the designers remember about a project beside its manifests, such as where its flows are looked at. */
export class WorkspaceStorageService implements Disposable {
  readonly items: ReadableMap<string, unknown>;

  readonly #items: ReactiveMap<string, unknown>;
  readonly #project: ProjectStore;

  constructor(project: ProjectStore) {
    this.#project = project;
    const text = project.read(path);
    const stored = tryParseJson(text || "{}");
    // Somebody may still want to see what was in it.
    if (!isRecord(stored)) project.write(brokenPath, text!);
    this.#items = new ReactiveMap(isRecord(stored) ? Object.entries(stored) : []);
    this.items = this.#items;
  }

  /** Nothing and null remove the key. */
  set(key: string, value: unknown): void {
    this.change([[key, value]]);
  }

  change(entering: Iterable<readonly [key: string, value: unknown]>, leaving: Iterable<string> = []): void {
    const entries = [...entering];
    const isNothing = (value: unknown) => value === undefined || value === null;
    this.#items.change(
      entries.filter(([, value]) => !isNothing(value)),
      [...leaving, ...entries.filter(([, value]) => isNothing(value)).map(([key]) => key)],
    );
    this.#project.saves.schedule(
      path,
      () => JSON.stringify(Object.fromEntries(this.#items.$.peek()), undefined, 2),
      saveDelayMs,
    );
  }

  /** The value of a key as a cell. What is stored there goes through `init` at once, and `init` makes up for a lost one. */
  bindNamespace<Value>(key: string, init: (stored: unknown) => Value): Writable<Value> {
    this.set(key, init(this.#items.peek(key)));
    return deriveWritable(
      () => {
        const value = this.#items.get(key);
        if (value !== undefined) return value as Value;
        console.warn(`workspace-storage: "${key}" lost state.`);
        return init(undefined);
      },
      (value) => this.set(key, value),
    );
  }

  dispose(): void {
    this.#items.dispose();
  }
}
