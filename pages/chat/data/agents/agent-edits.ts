import type { Readable } from "#/base/cell";
import { deriveByKey } from "#/base/derive-by-key";
import type { Disposable } from "#/base/lifetime";
import { ReactiveMap } from "#/base/reactive-map";

export type AgentTextField = "name" | "description" | "timing" | "prompt";

/** A text that the service doesn't have yet. */
type AgentEdit =
  | { readonly kind: "written" | "saving"; readonly text: string }
  | { readonly kind: "failed"; readonly text: string; readonly error: unknown };

type Save = (agentId: string, changes: Partial<Record<AgentTextField, string>>) => Promise<void>;

/** What the user writes into the fields of agents. It outlives the page, and waits there for them to come back. */
export class AgentEdits implements Disposable {
  readonly #save: Save;
  readonly #edits = new ReactiveMap<string, AgentEdit>();

  constructor(save: Save) {
    this.#save = save;
  }

  edit$(agentId: string, field: AgentTextField): Readable<AgentEdit | undefined> {
    return deriveByKey(this.#edits, keyOf(agentId, field));
  }

  write(agentId: string, field: AgentTextField, text: string): void {
    this.#edits.set(keyOf(agentId, field), { kind: "written", text });
  }

  async save(agentId: string, field: AgentTextField, text: string): Promise<void> {
    const key = keyOf(agentId, field);
    const edit: AgentEdit = { kind: "saving", text };
    const isLatest = () => this.#edits.peek(key) === edit;
    this.#edits.set(key, edit);
    try {
      await this.#save(agentId, { [field]: text });
      if (isLatest()) this.#edits.delete(key);
    } catch (error) {
      console.warn("[AgentEdits] a field could not be saved", field, error);
      if (isLatest()) this.#edits.set(key, { kind: "failed", text, error });
    }
  }

  /** Gives a text up. */
  discard(agentId: string, field: AgentTextField): void {
    this.#edits.delete(keyOf(agentId, field));
  }

  dispose(): void {
    this.#edits.dispose();
  }
}

const keyOf = (agentId: string, field: AgentTextField): string => `${field} ${agentId}`;
