import { recordWithHidden } from "#/base/answers";
import { cell, derive, type Readable, type Writable } from "#/base/cell";
import { deriveByKey } from "#/base/derive-by-key";
import { deepEqual } from "#/base/equality";
import { layChanges } from "#/base/lay-changes";
import type { Disposable } from "#/base/lifetime";
import { LocalChanges } from "#/base/local-changes";
import type { PagedListState } from "#/base/paged-list";
import { ReactiveMap } from "#/base/reactive-map";
import { singleFlight } from "#/base/single-flight";
import type { SecretInput } from "#/contracts/vault";
import { readVaultlet, type Secret, type Vaultlet } from "#/pages/client/records/vault";
import { storePerUser } from "#/pages/session/web-store";
import { draftOfType, type SecretDraft } from "./secrets/secret-draft";
import { vaultService } from "./vault-service";

/** What somebody else had just written into a secret, and the user has replaced without having seen it. */
interface ReplacedValue {
  readonly key: string;
  readonly value: string;
}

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
  readonly #changes = new LocalChanges();
  readonly #replaced = new ReactiveMap<string, readonly ReplacedValue[]>();
  /** How often the list was asked for. */
  #refreshes = 0;
  /** Whether the last page has ever come. */
  #isWhole = false;
  /** The name of a new secret that the vault may have taken, though it didn't say so. */
  #unanswered: string | undefined;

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
    this.#refreshes++;
    await this.#load();
  }

  /** Answers the new secret's id. */
  async createSecret(secret: SecretInput): Promise<string> {
    const isRepeated = this.#unanswered === secret.name;
    this.#unanswered = secret.name;
    const same = isRepeated ? await this.#findItem((item) => isSame(item, secret)) : undefined;
    const id = same?.id ?? (await this.#service.createSecret(secret));
    this.#unanswered = undefined;
    this.#changes.note(id);
    const others = this.#items$.peek().filter((item) => item.id !== id);
    this.#items$.set([...others, { ...secret, id, kind: "secret" }]);
    return id;
  }

  /** The vault takes only whole secrets, and somebody may have changed other values of this one since it was `former`. */
  async updateSecret(former: Secret, changed: SecretInput): Promise<void> {
    const { id } = former;
    const stored = await this.#findItem((item) => item.id === id);
    const newest = stored?.kind === "secret" ? stored : former;
    const secret = recordWithHidden({ ...newest, ...laySecretChanges(newest, former, changed) }, newest);
    await this.#service.updateSecret(id, secret);
    const replaced = replacedValues(newest, former, changed);
    if (replaced.length > 0) this.#replaced.set(id, replaced);
    const next = readVaultlet({ ...secret, id, kind: "secret" });
    this.#changes.note(id);
    this.#items$.set(this.#items$.peek().map((item) => (item.id === id && next ? next : item)));
  }

  replaced$(id: string): Readable<readonly ReplacedValue[] | undefined> {
    return deriveByKey(this.#replaced, id);
  }

  forgetReplaced(id: string): void {
    this.#replaced.delete(id);
  }

  async deleteItem(id: string): Promise<void> {
    await this.#service.deleteItem(id);
    this.#changes.noteRemoval(id);
    this.#items$.set(this.#items$.peek().filter((item) => item.id !== id));
  }

  /** Answers come late when the user has left: a disposed cell doesn't take them. */
  dispose(): void {
    this.#items$.set([]);
    this.#items$.dispose();
    this.#state$.dispose();
    this.#replaced.dispose();
  }

  readonly #load = singleFlight(async (): Promise<void> => {
    this.#state$.set({ kind: "loading" });
    try {
      let asked: number;
      do {
        asked = this.#refreshes;
        await this.#loadPages();
      } while (asked !== this.#refreshes);
      this.#state$.set({ kind: "ready", hasMore: false });
    } catch (error) {
      console.warn("[vault] the items could not be loaded", error);
      this.#state$.set({ kind: "failed", error });
    }
  });

  /** Shows each page as it comes. What is on none of them leaves with the last. */
  async #loadPages(): Promise<void> {
    const asked = this.#changes.ask();
    const found = new Map<string, Vaultlet>();
    const show = (isWhole: boolean) => {
      const isOurs = ({ id }: Vaultlet) => this.#changes.isNewer(id, asked);
      const known = this.#items$.peek();
      this.#items$.set([
        ...[...found.values()].filter((item) => !isOurs(item)),
        ...known.filter((item) => isOurs(item) || (!isWhole && !found.has(item.id))),
      ]);
    };
    for await (const page of this.#service.listItems()) {
      for (const item of page) found.set(item.id, item);
      show(false);
      if (!this.#isWhole) this.#state$.set({ kind: "loading-more" });
    }
    show(true);
    this.#isWhole = true;
  }

  async #findItem(isWanted: (item: Vaultlet) => boolean): Promise<Vaultlet | undefined> {
    for await (const page of this.#service.listItems()) {
      const item = page.find(isWanted);
      if (item) return item;
    }
    return undefined;
  }
}

/** Whoever reads the vault first loads it. */
export const vaultStoreOf = storePerUser("vaultStore", () => {
  const store = new VaultStore();
  void store.refresh();
  return store;
});

function isSame(item: Vaultlet, secret: SecretInput): boolean {
  const contentOf = ({ name, type, value = [] }: SecretInput) => ({ name, type, value });
  return item.kind === "secret" && deepEqual(contentOf(item), contentOf(secret));
}

function laySecretChanges(on: Secret, before: Secret, after: SecretInput): SecretInput {
  const fieldsOf = ({ name, type }: SecretInput) => ({ name, type });
  const fields = layChanges(fieldsOf(on), fieldsOf(before), fieldsOf(after));
  if (deepEqual(on.value, before.value)) return { ...after, ...fields };
  const values = layChanges(valuesOf(on), valuesOf(before), valuesOf(after));
  return { ...after, ...fields, value: Object.entries(values).map(([key, value]) => ({ key, value })) };
}

function replacedValues(on: Secret, before: Secret, after: SecretInput): readonly ReplacedValue[] {
  const [theirs, former, ours] = [on, before, after].map((each) => new Map(Object.entries(valuesOf(each))));
  return [...theirs!].flatMap(([key, value]) => {
    const isChangedTwice = value !== former!.get(key) && ours!.get(key) !== former!.get(key);
    return isChangedTwice && ours!.get(key) !== value ? [{ key, value }] : [];
  });
}

function valuesOf({ value = [] }: SecretInput): Readonly<Record<string, string>> {
  return Object.fromEntries(value.map((pair) => [pair.key, pair.value]));
}
