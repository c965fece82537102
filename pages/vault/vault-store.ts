import { recordWithHidden } from "#/base/answers";
import { cell, derive, type Readable, type Writable } from "#/base/cell";
import { deepEqual } from "#/base/equality";
import { layChanges } from "#/base/lay-changes";
import type { Disposable } from "#/base/lifetime";
import type { PagedListState } from "#/base/paged-list";
import { singleFlight } from "#/base/single-flight";
import type { SecretInput } from "#/contracts/vault";
import { readVaultlet, type Secret, type Vaultlet } from "#/pages/client/records/vault";
import { storePerUser } from "#/pages/session/web-store";
import { draftOfType, type SecretDraft } from "./secrets/secret-draft";
import { vaultService } from "./vault-service";

/** What one user keeps in the vault. */
export class VaultStore implements Disposable {
  readonly $: {
    readonly vaultItems$: Readable<readonly Vaultlet[]>;
    readonly secrets$: Readable<readonly Secret[]>;
    readonly state$: Readable<PagedListState>;
  };

  /** What was written of a new secret. It waits for the next time, wherever that is. */
  readonly secretDraft$: Writable<SecretDraft> = cell(draftOfType());

  readonly #items$ = cell<readonly Vaultlet[]>([], deepEqual);
  readonly #state$ = cell<PagedListState>({ kind: "loading" });
  readonly #service: typeof vaultService;
  /** The name of a new secret that the vault may have taken, though it didn't say so. */
  #unanswered: string | undefined;
  /** How often the list has gone out of date. */
  #outdated = 0;

  constructor(service = vaultService) {
    this.#service = service;
    this.$ = {
      vaultItems$: this.#items$,
      secrets$: derive(() => this.#items$.value.filter((item) => item.kind === "secret")),
      state$: this.#state$,
    };
  }

  /** Never fails: the state tells. What was known stays. */
  async refresh(): Promise<void> {
    this.#outdated++;
    await this.#load();
  }

  /** Answers the new secret's id. */
  async createSecret(secret: SecretInput): Promise<string> {
    const isRepeated = this.#unanswered === secret.name;
    this.#unanswered = secret.name;
    const id = (isRepeated && (await this.#findSame(secret))) || (await this.#service.createSecret(secret));
    this.#unanswered = undefined;
    this.#change((items) => [...items.filter((item) => item.id !== id), { ...secret, id, kind: "secret" }]);
    return id;
  }

  /** The vault takes only whole secrets, and somebody may have changed other values of this one since it was `former`. */
  async updateSecret(former: Secret, changed: SecretInput): Promise<void> {
    const { id } = former;
    const stored = (await this.#service.listItems()).find((item) => item.id === id);
    const newest = stored?.kind === "secret" ? stored : former;
    const secret = recordWithHidden({ ...newest, ...laySecretChanges(newest, former, changed) }, newest);
    await this.#service.updateSecret(id, secret);
    const next = readVaultlet({ ...secret, id, kind: "secret" });
    this.#change((items) => items.map((item) => (item.id === id && next ? next : item)));
  }

  async deleteItem(id: string): Promise<void> {
    await this.#service.deleteItem(id);
    this.#change((items) => items.filter((item) => item.id !== id));
  }

  /** Answers come late when the user has left: a disposed cell doesn't take them. */
  dispose(): void {
    this.#items$.set([]);
    this.#items$.dispose();
    this.#state$.dispose();
  }

  readonly #load = singleFlight(async (): Promise<void> => {
    this.#state$.set({ kind: "loading" });
    try {
      let items: readonly Vaultlet[];
      let asked: number;
      do {
        asked = this.#outdated;
        items = await this.#service.listItems();
      } while (asked !== this.#outdated);
      this.#items$.set(items);
      this.#state$.set({ kind: "ready", hasMore: false });
    } catch (error) {
      console.warn("[vault] the items could not be loaded", error);
      this.#state$.set({ kind: "failed", error });
    }
  });

  async #findSame(secret: SecretInput): Promise<string | undefined> {
    const contentOf = ({ name, type, value = [] }: SecretInput) => ({ name, type, value });
    const items = await this.#service.listItems();
    return items.find((item) => item.kind === "secret" && deepEqual(contentOf(item), contentOf(secret)))?.id;
  }

  #change(change: (items: readonly Vaultlet[]) => readonly Vaultlet[]): void {
    this.#outdated++;
    this.#items$.set(change(this.#items$.peek()));
  }
}

/** Whoever reads the vault first loads it. */
export const vaultStoreOf = storePerUser("vaultStore", () => {
  const store = new VaultStore();
  void store.refresh();
  return store;
});

function laySecretChanges(on: Secret, before: Secret, after: SecretInput): SecretInput {
  const fieldsOf = ({ name, type }: SecretInput) => ({ name, type });
  const fields = layChanges(fieldsOf(on), fieldsOf(before), fieldsOf(after));
  if (deepEqual(on.value, before.value)) return { ...after, ...fields };
  const valuesOf = ({ value = [] }: SecretInput) =>
    Object.fromEntries(value.map((pair) => [pair.key, pair.value]));
  const values = layChanges(valuesOf(on), valuesOf(before), valuesOf(after));
  return { ...after, ...fields, value: Object.entries(values).map(([key, value]) => ({ key, value })) };
}
