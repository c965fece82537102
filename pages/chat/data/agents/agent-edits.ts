/*
 * Keeps unsaved texts of agents' fields in a reactive map under one key per agent and field, with
 * written ones mirrored in page storage. A field goes from opened to written to saving; then its
 * entry vanishes on success or turns to failed. The constructor brings stored drafts back as
 * written. Texts that were replaced from elsewhere lie in a second map, which is held in memory
 * alone and has no part in saving.
 */
import { attempt } from "#/base/attempt";
import type { Readable } from "#/base/cell";
import { deriveByKey } from "#/base/derive-by-key";
import { withoutUnseen } from "#/base/foreign-text/without-hidden";
import type { Disposable } from "#/base/lifetime";
import { pageStorage, storedKeys } from "#/base/page-storage";
import { ReactiveMap } from "#/base/reactive-map";
import { draftPrefix } from "#/pages/client/chat-drafts";

export const agentTextFields = ["name", "description", "timing", "prompt"] as const;
export type AgentTextField = (typeof agentTextFields)[number];

/**
 * A text that the service doesn't have yet, or a field that is open with the text that it has. `before` is what it had when
 * the user began to write.
 */
type AgentEdit =
  | { readonly kind: "opened"; readonly text?: undefined; readonly before?: undefined }
  | { readonly kind: "written" | "saving"; readonly text: string; readonly before: string | undefined }
  | {
      readonly kind: "failed";
      readonly text: string;
      readonly before: string | undefined;
      readonly error: unknown;
    };

type AgentTexts = Partial<Record<AgentTextField, string>>;
type Save = (agentId: string, changes: AgentTexts, before: AgentTexts | undefined) => Promise<void>;

/**
 * The dot after `agent-draft` matters: the constructor lists keys by this prefix, and
 * `agent-draft-before.` must not match it, or former texts would come back as drafts.
 */
const prefix = `${draftPrefix}agent-draft.`;
const beforePrefix = `${draftPrefix}agent-draft-before.`;

/** What the user writes into the fields of agents. It waits there for them to come back, also when the page is loaded anew. */
export class AgentEdits implements Disposable {
  readonly #save: Save;
  readonly #storage: Storage | undefined;
  readonly #edits = new ReactiveMap<string, AgentEdit>();
  /** Texts from elsewhere that were replaced here, until the user has no need of them. */
  readonly #replaced = new ReactiveMap<string, string>();

  constructor(save: Save, storage = pageStorage("sessionStorage")) {
    this.#save = save;
    this.#storage = storage;
    for (const stored of storedKeys(storage, prefix)) {
      const key = stored.slice(prefix.length);
      const before = storage!.getItem(beforePrefix + key) ?? undefined;
      this.#edits.set(key, { kind: "written", text: storage!.getItem(stored)!, before });
    }
  }

  edit$(agentId: string, field: AgentTextField): Readable<AgentEdit | undefined> {
    return deriveByKey(this.#edits, keyOf(agentId, field));
  }

  replaced$(agentId: string, field: AgentTextField): Readable<string | undefined> {
    return deriveByKey(this.#replaced, keyOf(agentId, field));
  }

  tellReplaced(agentId: string, field: AgentTextField, text: string): void {
    this.#replaced.set(keyOf(agentId, field), text);
  }

  forgetReplaced(agentId: string, field: AgentTextField): void {
    this.#replaced.delete(keyOf(agentId, field));
  }

  open(agentId: string, field: AgentTextField): void {
    this.#edits.set(keyOf(agentId, field), { kind: "opened" });
  }

  write(agentId: string, field: AgentTextField, text: string, savedText: string): void {
    const key = keyOf(agentId, field);
    const former = this.#edits.peek(key);
    // A run of writes keeps the `before` of its first one: after writes with the saved texts
    // "Hello" and then "Hi", it is still "Hello". After any other state a new run begins from
    // `savedText`.
    const before = former?.kind === "written" ? former.before : savedText;
    this.#edits.set(key, { kind: "written", text, before });
    // The map is set before the storage is touched, so the field shows the text even if storing it
    // fails.
    attempt("[AgentEdits] a text was not kept", () => {
      this.#storage?.setItem(prefix + key, text);
      if (before !== undefined) this.#storage?.setItem(beforePrefix + key, before);
    });
  }

  async save(agentId: string, field: AgentTextField, written: string): Promise<void> {
    const text = withoutUnseen(written); // prompts are copied from anywhere
    const key = keyOf(agentId, field);
    const before = this.#edits.peek(key)?.before;
    const edit: AgentEdit = { kind: "saving", text, before };
    // Compares by identity, not by text: saving the same text twice makes two edits, and just the
    // later one may settle the field.
    const isLatest = () => this.#edits.peek(key) === edit;
    this.#edits.set(key, edit);
    try {
      await this.#save(agentId, { [field]: text }, before === undefined ? undefined : { [field]: before });
      // A text written meanwhile has replaced the entry, and its draft must stay in storage, so an
      // overtaken save removes nothing.
      if (isLatest()) this.discard(agentId, field);
    } catch (error) {
      console.warn("[AgentEdits] a field could not be saved", field, error);
      // The promise still resolves; the failure is told through the entry, which keeps `before`
      // for the next try.
      if (isLatest()) this.#edits.set(key, { kind: "failed", text, error, before });
    }
  }

  /** Gives a text up. */
  discard(agentId: string, field: AgentTextField): void {
    const key = keyOf(agentId, field);
    this.#edits.delete(key);
    this.#storage?.removeItem(prefix + key);
    this.#storage?.removeItem(beforePrefix + key);
  }

  dispose(): void {
    this.#edits.dispose();
    this.#replaced.dispose();
  }
}

/**
 * No field name holds a space, so the first space ends the field and two different pairs can't
 * share a key.
 */
const keyOf = (agentId: string, field: AgentTextField): string => `${field} ${agentId}`;
