import { attempt } from "#/base/attempt";
import { isDefined } from "#/base/is-defined";
import { pageStorage, storedKeys } from "#/base/page-storage";
import {
  booleanOf,
  listReader,
  needed,
  numberOf,
  otherwise,
  type Read,
  recordReader,
  textOf,
} from "#/base/read-fields";
import { KeptRecords } from "#/pages/client/kept-records";
import { windowId } from "#/pages/client/open-windows";
import { readAttachment } from "#/pages/client/records/part";

/** What the user has sent, as long as it isn't known whether the service has it. */
export type UntakenMessage = Read<typeof readUntaken>;
const readUntaken = recordReader({
  id: needed(textOf),
  conversationId: needed(textOf),
  /** Of a sub-session, which may not be listed. */
  parentConversationId: textOf,
  text: otherwise(textOf, ""),
  attachments: otherwise(listReader(readAttachment), []),
  sentAt: otherwise(numberOf, 0),
  /** The window that sent it. */
  windowId: otherwise(textOf, ""),
  /** The service doesn't have it, and it stands in a sender again. */
  isReturned: booleanOf,
});

interface Surroundings {
  readonly kept?: KeptRecords;
  readonly sessionStorage?: Storage | undefined;
  readonly windowId?: string;
}

/**
 * Keeps a user's messages on this machine until the service has them, or the user has thrown them away: also when the
 * program is killed. Several windows share them.
 */
export class UntakenMessages {
  readonly #prefix: string;
  readonly #kept: KeptRecords;
  /** Knows the messages of this window, and the sender to which each of them has returned. */
  readonly #session: Storage | undefined;
  readonly #windowId: string;

  constructor(userId: string, surroundings: Surroundings = {}) {
    this.#prefix = `zavik-chat-untaken:${userId}:`;
    this.#kept = surroundings.kept ?? new KeptRecords();
    this.#session = surroundings.sessionStorage ?? pageStorage("sessionStorage");
    this.#windowId = surroundings.windowId ?? windowId;
  }

  /** The message was sent from the sender of a conversation, or of the next one, and takes with it what had returned there. */
  add(message: Omit<UntakenMessage, "sentAt" | "windowId">, sender: string | undefined): void {
    this.discard(sender);
    this.#write({ ...message, sentAt: Date.now(), windowId: this.#windowId }, "sent");
  }

  remove(id: string): void {
    this.#remove([this.#prefix + id]);
  }

  /**
   * Those that may have to return to a sender, in the order in which they were sent. Another window that is open may
   * still be about to send its own.
   */
  async findLost(openWindows: ReadonlySet<string>): Promise<readonly UntakenMessage[]> {
    const records = await this.#kept.read(this.#prefix);
    return readMessages(records)
      .filter(({ id, windowId, isReturned }) => {
        const known = this.#session?.getItem(this.#prefix + id);
        return known ? known === "sent" : isReturned || !openWindows.has(windowId);
      })
      .toSorted((a, b) => a.sentAt - b.sentAt);
  }

  /** The message stands in the sender of a conversation, or of the next one. */
  giveBack(message: UntakenMessage, conversationId: string | undefined): void {
    this.#write({ ...message, isReturned: true }, returnedTo(conversationId));
  }

  /** What had returned to a sender is gone from it. */
  discard(conversationId: string | undefined): void {
    const returned = returnedTo(conversationId);
    const keys = storedKeys(this.#session, this.#prefix);
    this.#remove(keys.filter((key) => this.#session?.getItem(key) === returned));
  }

  /** The user has deleted a conversation, and with it what was said there. */
  async forgetConversation(id: string): Promise<void> {
    // In one step: a sender that looks for lost messages meanwhile must not find them.
    await this.#kept.update(this.#prefix, (records) => {
      const leaving = readMessages(records)
        .filter((message) => message.conversationId === id || message.parentConversationId === id)
        .map((message) => this.#prefix + message.id);
      for (const key of leaving) this.#session?.removeItem(key);
      return { leaving };
    });
  }

  #write(message: UntakenMessage, place: string): void {
    const key = this.#prefix + message.id;
    attempt("[UntakenMessages] this window forgets its message", () => this.#session?.setItem(key, place));
    void this.#kept.change({ entering: [[key, message]] });
  }

  #remove(keys: readonly string[]): void {
    if (keys.length === 0) return;
    for (const key of keys) this.#session?.removeItem(key);
    void this.#kept.change({ leaving: keys });
  }
}

function returnedTo(conversationId = "the next conversation"): string {
  return `returned to ${conversationId}`;
}

function readMessages(records: ReadonlyMap<string, unknown>): readonly UntakenMessage[] {
  return [...records.values()].map(readUntaken).filter(isDefined);
}
