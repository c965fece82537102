import { attempt } from "#/base/attempt";
import type { Readable } from "#/base/cell";
import { deriveByKey } from "#/base/derive-by-key";
import type { Disposable } from "#/base/lifetime";
import { pageStorage, storedKeys } from "#/base/page-storage";
import { ReactiveMap } from "#/base/reactive-map";
import { draftPrefix } from "#/pages/client/chat-drafts";

export type AgentTextField = "name" | "description" | "timing" | "prompt";

/** A text that the service doesn't have yet, or a field that is open with the text that it has. */
type AgentEdit =
  | { readonly kind: "opened"; readonly text?: undefined }
  | { readonly kind: "written" | "saving"; readonly text: string }
  | { readonly kind: "failed"; readonly text: string; readonly error: unknown };

type Save = (agentId: string, changes: Partial<Record<AgentTextField, string>>) => Promise<void>;

const prefix = `${draftPrefix}agent-draft.`;

/** What the user writes into the fields of agents. It waits there for them to come back, also when the page is loaded anew. */
export class AgentEdits implements Disposable {
  readonly #save: Save;
  readonly #storage: Storage | undefined;
  readonly #edits = new ReactiveMap<string, AgentEdit>();

  constructor(save: Save, storage = pageStorage("sessionStorage")) {
    this.#save = save;
    this.#storage = storage;
    for (const stored of storedKeys(storage, prefix)) {
      this.#edits.set(stored.slice(prefix.length), { kind: "written", text: storage!.getItem(stored)! });
    }
  }

  edit$(agentId: string, field: AgentTextField): Readable<AgentEdit | undefined> {
    return deriveByKey(this.#edits, keyOf(agentId, field));
  }

  open(agentId: string, field: AgentTextField): void {
    this.#edits.set(keyOf(agentId, field), { kind: "opened" });
  }

  write(agentId: string, field: AgentTextField, text: string): void {
    const key = keyOf(agentId, field);
    this.#edits.set(key, { kind: "written", text });
    attempt("[AgentEdits] a text was not kept", () => this.#storage?.setItem(prefix + key, text));
  }

  async save(agentId: string, field: AgentTextField, text: string): Promise<void> {
    const key = keyOf(agentId, field);
    const edit: AgentEdit = { kind: "saving", text };
    const isLatest = () => this.#edits.peek(key) === edit;
    this.#edits.set(key, edit);
    try {
      await this.#save(agentId, { [field]: text });
      if (isLatest()) this.discard(agentId, field);
    } catch (error) {
      console.warn("[AgentEdits] a field could not be saved", field, error);
      if (isLatest()) this.#edits.set(key, { kind: "failed", text, error });
    }
  }

  /** Gives a text up. */
  discard(agentId: string, field: AgentTextField): void {
    const key = keyOf(agentId, field);
    this.#edits.delete(key);
    this.#storage?.removeItem(prefix + key);
  }

  dispose(): void {
    this.#edits.dispose();
  }
}

const keyOf = (agentId: string, field: AgentTextField): string => `${field} ${agentId}`;
