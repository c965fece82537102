import type { PageQuery } from "#/contracts/chat-data/fields";
import { HttpError } from "../http/http-error";
import type { CloudContext } from "../service";

interface Owned {
  readonly userId: string;
  readonly createdAt: number;
  readonly updatedAt: number;
}

/** Records of one kind, each user's apart. The service fills in the owner and the times. */
export class OwnedRecords<Item extends Owned> {
  readonly #context: CloudContext;
  readonly #kind: string;

  /** The kind names the records in error texts and in the state. */
  constructor(context: CloudContext, kind: string) {
    this.#context = context;
    this.#kind = kind;
  }

  of(userId: string): Map<string, Item> {
    return this.#context.state.collection(this.#kind, userId);
  }

  get(userId: string, id: string): Item {
    const item = this.of(userId).get(id);
    if (!item) throw new HttpError(404, `There is no ${this.#kind} ${id}`, "NOT_FOUND");
    return item;
  }

  create(userId: string, id: string, fields: Omit<Item, keyof Owned>): Item {
    const items = this.of(userId);
    if (items.has(id)) throw new HttpError(409, `The ${this.#kind} ${id} exists already`, "CONFLICT");
    const now = this.#context.clock.now();
    const item = { ...fields, userId, createdAt: now, updatedAt: now } as Item;
    items.set(id, item);
    return item;
  }

  update(userId: string, id: string, changes: Partial<Item>): Item {
    const item = { ...this.get(userId, id), updatedAt: this.#context.clock.now(), ...changes };
    this.of(userId).set(id, item);
    return item;
  }

  /** What is gone already counts as deleted, so that a client can repeat the call. */
  delete(userId: string, id: string): { success: true } {
    this.of(userId).delete(id);
    return { success: true };
  }

  list(userId: string, page: PageQuery): Item[] {
    return pageOf([...this.of(userId).values()], page);
  }
}

export function pageOf<Item>(items: readonly Item[], { limit = 100, skip = 0 }: PageQuery): Item[] {
  return items.slice(skip, skip + limit);
}
