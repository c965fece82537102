import { hidesEntries } from "#/base/answers";
import { derive, type Readable } from "#/base/cell";
import { deepEqual, sameItems } from "#/base/equality";
import { groupBy } from "#/base/group-by";
import { type Asked, LocalChanges } from "#/base/local-changes";
import { ReactiveMap } from "#/base/reactive-map";
import type { ConversationRecord } from "#/pages/client/records/conversation";
import { type Conversation, toConversation } from "./conversation";

interface ConversationListOptions {
  readonly userId: string;
  /** Tells whether the service may not have a conversation yet. */
  readonly isUncreated: (id: string) => boolean;
  /** What has changed of a conversation that the service may not know yet. */
  readonly unsaved: (id: string) => Partial<Conversation>;
  /** Tells whether somebody works with a conversation, so that it has to stay. */
  readonly isInUse: (id: string) => boolean;
}

/** A user's conversations, and how the service's lists bring them up to date. */
export class ConversationList {
  readonly conversations = new ReactiveMap<string, Conversation>([], { equal: deepEqual });
  readonly rootIds$: Readable<readonly string[]>;
  readonly favoriteRootIds$: Readable<readonly string[]>;

  readonly #options: ConversationListOptions;
  readonly #changes = new LocalChanges();

  constructor(options: ConversationListOptions) {
    this.#options = options;
    const roots = () => [...this.conversations.values()].filter(isRoot);
    this.rootIds$ = derive(() => idsOf(roots().toSorted(newestFirst)), sameItems);
    this.favoriteRootIds$ = derive(
      () =>
        idsOf(
          roots()
            .filter(({ isFavorite }) => isFavorite)
            .toSorted((a, b) => (b.favoritedAt ?? 0) - (a.favoritedAt ?? 0) || newestFirst(a, b)),
        ),
      sameItems,
    );
  }

  /** Call it before the service is asked for conversations, and hand its result in with the answer. */
  ask(): Asked {
    return this.#changes.ask();
  }

  /** Takes a conversation that comes with its messages. A list that is on its way may be older. */
  take(record: ConversationRecord): void {
    this.merge([record]);
    this.#changes.note(record.conversationId);
  }

  /** Adds or changes a conversation that the user works with. */
  set(conversation: Conversation): void {
    this.#changes.note(conversation.id);
    this.conversations.set(conversation.id, conversation);
  }

  /** Removes a conversation for good, and its sub-sessions, which nothing else leads to. Answers their ids. */
  remove(id: string): string[] {
    const ids = [id, ...this.childIdsOf(id)];
    for (const each of ids) this.#changes.noteRemoval(each);
    this.conversations.change([], ids);
    return ids;
  }

  childIdsOf(parentId: string): string[] {
    return idsOf(
      [...this.conversations.values()].filter(
        ({ parentConversationId }) => parentConversationId === parentId,
      ),
    );
  }

  firstRoot(): Conversation | undefined {
    return [...this.conversations.values()].find(isRoot);
  }

  /** Takes a part of the list of all root conversations. */
  mergePage(summaries: readonly ConversationRecord[], asked: Asked): void {
    this.merge(summaries.filter(this.#isOwn), asked);
  }

  /** Takes conversations that the service, or the cache, knows. Others stay as they are. */
  merge(records: readonly ConversationRecord[], asked = this.ask()): void {
    this.conversations.change(
      records
        .filter(({ conversationId }) => !this.#changes.isNewer(conversationId, asked))
        .map((record) => [record.conversationId, this.#toConversation(record)]),
    );
  }

  /**
   * Takes the list of all root conversations, in its order. What it lacks leaves, unless it is new or in use. Answers the
   * ids of those that left.
   */
  synchronize(summaries: readonly ConversationRecord[], asked: Asked): string[] {
    const next = new Map<string, Conversation>();
    for (const summary of summaries.filter(this.#isOwn)) {
      const { conversationId: id } = summary;
      const conversation = this.#changes.isNewer(id, asked)
        ? this.conversations.peek(id)
        : this.#toConversation(summary);
      if (conversation) next.set(id, conversation);
    }
    const { isInUse, isUncreated } = this.#options;
    const known = [...this.conversations.values()];
    const staying = new Set(
      known.filter(({ id, parentConversationId: parentId }) => {
        const isOrphan = parentId !== undefined && !this.conversations.peek(parentId);
        return next.has(id) || isInUse(id) || isUncreated(id) || this.#changes.isNewer(id, asked) || isOrphan;
      }),
    );
    // The list has no sub-sessions, so they go with their parent. Two may be told to be each other's.
    const children = groupBy(known, ({ parentConversationId }) => parentConversationId);
    for (const { id } of staying) for (const child of children.get(id) ?? []) staying.add(child);
    const left: string[] = [];
    for (const conversation of known) {
      if (!staying.has(conversation)) left.push(conversation.id);
      else if (!next.has(conversation.id)) next.set(conversation.id, conversation);
    }
    this.conversations.replace(next);
    return left;
  }

  /** A page that tells of all favourites ends the others. */
  mergeFavorites(items: readonly ConversationRecord[], hasMore: boolean, asked: Asked): void {
    this.merge(items, asked);
    if (hasMore || hidesEntries(items)) return;
    const favorites = new Set(items.map(({ conversationId }) => conversationId));
    this.conversations.change(
      [...this.conversations.values()]
        .filter(({ isFavorite, subSessionMode }) => isFavorite && subSessionMode !== "flow-composer")
        .filter(({ id }) => !favorites.has(id) && !this.#changes.isNewer(id, asked))
        .map((conversation) => [
          conversation.id,
          { ...conversation, isFavorite: undefined, favoritedAt: undefined },
        ]),
    );
  }

  readonly #isOwn = ({ userId = this.#options.userId }: ConversationRecord) =>
    userId === this.#options.userId;

  #toConversation(record: ConversationRecord): Conversation {
    const { conversationId: id } = record;
    const { unsaved, isUncreated } = this.#options;
    const former = this.conversations.peek(id);
    // What is being created is ours, whatever the answers that are on their way say.
    if (former && isUncreated(id)) return former;
    return { ...toConversation(record, former), ...unsaved(id) };
  }
}

function isRoot({ parentConversationId }: Conversation): boolean {
  return parentConversationId === undefined;
}

function newestFirst(a: Conversation, b: Conversation): number {
  return b.timestamp - a.timestamp;
}

function idsOf(conversations: readonly Conversation[]): string[] {
  return conversations.map(({ id }) => id);
}
