import { tryParseJson } from "#/base/json";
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
  readonly localStorage?: Storage | undefined;
  readonly sessionStorage?: Storage | undefined;
  readonly windowId?: string;
}

/**
 * Keeps a user's messages on this machine until the service has them, or the user has thrown them away: also when the
 * program ends. Each has a place of its own in the storage, which several windows share.
 */
export class UntakenMessages {
  readonly #prefix: string;
  readonly #local: Storage | undefined;
  /** Knows the messages of this window, and the sender to which each of them has returned. */
  readonly #session: Storage | undefined;
  readonly #windowId: string;

  constructor(userId: string, surroundings: Surroundings = {}) {
    this.#prefix = `zavik-chat-untaken:${userId}:`;
    this.#local = surroundings.localStorage ?? pageStorage("localStorage");
    this.#session = surroundings.sessionStorage ?? pageStorage("sessionStorage");
    this.#windowId = surroundings.windowId ?? windowId;
  }

  /** The message was sent from the sender of a conversation, or of the next one, and takes with it what had returned there. */
  add(message: Omit<UntakenMessage, "sentAt" | "windowId">, sender: string | undefined): void {
    this.discard(sender);
    this.#write(this.#session, message.id, "sent");
    this.#write(
      this.#local,
      message.id,
      JSON.stringify({ ...message, sentAt: Date.now(), windowId: this.#windowId }),
    );
  }

  remove(id: string): void {
    for (const storage of [this.#local, this.#session]) storage?.removeItem(this.#prefix + id);
  }

  /**
   * Those that may have to return to a sender, in the order in which they were sent. Another window that is open may
   * still be about to send its own.
   */
  findLost(openWindows: ReadonlySet<string>): readonly UntakenMessage[] {
    return this.#all()
      .filter(({ id, windowId, isReturned }) => {
        const known = this.#session?.getItem(this.#prefix + id);
        return known ? known === "sent" : isReturned || !openWindows.has(windowId);
      })
      .toSorted((a, b) => a.sentAt - b.sentAt);
  }

  /** The message stands in the sender of a conversation, or of the next one. */
  giveBack(message: UntakenMessage, conversationId: string | undefined): void {
    this.#write(this.#session, message.id, returnedTo(conversationId));
    this.#write(this.#local, message.id, JSON.stringify({ ...message, isReturned: true }));
  }

  /** What had returned to a sender is gone from it. */
  discard(conversationId: string | undefined): void {
    for (const key of storedKeys(this.#session, this.#prefix)) {
      const isMeant = this.#session?.getItem(key) === returnedTo(conversationId);
      if (isMeant) this.remove(key.slice(this.#prefix.length));
    }
  }

  /** The user has deleted a conversation, and with it what was said there. */
  forgetConversation(id: string): void {
    for (const { id: messageId, conversationId, parentConversationId } of this.#all()) {
      if (conversationId === id || parentConversationId === id) this.remove(messageId);
    }
  }

  #all(): readonly UntakenMessage[] {
    return storedKeys(this.#local, this.#prefix).flatMap(
      (key) => readUntaken(tryParseJson(this.#local?.getItem(key) ?? "")) ?? [],
    );
  }

  #write(storage: Storage | undefined, id: string, text: string): void {
    try {
      storage?.setItem(this.#prefix + id, text);
    } catch (error) {
      console.warn("[UntakenMessages] a message was not kept", error);
    }
  }
}

function returnedTo(conversationId = "the next conversation"): string {
  return `returned to ${conversationId}`;
}
