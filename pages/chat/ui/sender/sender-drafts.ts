import { tryParseJson } from "#/base/json";
import { pageStorage, storedKeys } from "#/base/page-storage";
import type { AttachmentRef } from "#/contracts/chat-data/part";
import { readAttachmentRefs } from "../../data/attachment-ref";

/** What somebody has written in a conversation and not sent yet. */
export interface SenderDraft {
  readonly text: string;
  readonly attachments: readonly AttachmentRef[];
  /** Files that were not uploaded when the conversation was left. Only the page itself remembers them. */
  readonly unfinishedFiles: readonly File[];
}

/** The drafts of all conversations. They outlive a reload of the page. */
class SenderDrafts {
  readonly #drafts = new Map<string | undefined, SenderDraft>();
  readonly #storage = pageStorage("sessionStorage");

  /** Without a conversation, the draft of the next one. */
  load(conversationId: string | undefined): SenderDraft {
    const { text, attachments } = keysOf(conversationId);
    return (
      this.#drafts.get(conversationId) ?? {
        text: this.#read(text),
        attachments: readAttachmentRefs(tryParseJson(this.#read(attachments))),
        unfinishedFiles: [],
      }
    );
  }

  saveText(conversationId: string | undefined, text: string): void {
    this.#remember(conversationId, { text });
    this.#write(keysOf(conversationId).text, text);
  }

  saveAttachments(
    conversationId: string | undefined,
    { attachments, unfinishedFiles }: Omit<SenderDraft, "text">,
  ): void {
    this.#remember(conversationId, { attachments, unfinishedFiles });
    this.#write(
      keysOf(conversationId).attachments,
      attachments.length > 0 ? JSON.stringify(attachments) : "",
    );
  }

  clear(conversationId: string | undefined): void {
    this.saveText(conversationId, "");
    this.saveAttachments(conversationId, { attachments: [], unfinishedFiles: [] });
  }

  clearAll(): void {
    this.#drafts.clear();
    const { text, attachments } = keysOf("");
    for (const key of storedKeys(this.#storage)) {
      if (key.startsWith(text) || key.startsWith(attachments)) this.#storage?.removeItem(key);
    }
  }

  #remember(conversationId: string | undefined, changes: Partial<SenderDraft>): void {
    this.#drafts.set(conversationId, { ...this.load(conversationId), ...changes });
  }

  #read(key: string): string {
    try {
      return this.#storage?.getItem(key) ?? "";
    } catch {
      return "";
    }
  }

  #write(key: string, text: string): void {
    try {
      if (text) this.#storage?.setItem(key, text);
      else this.#storage?.removeItem(key);
    } catch {
      // The page remembers the draft without the storage too.
    }
  }
}

/** The page's own. */
export const senderDrafts = new SenderDrafts();

function keysOf(conversationId = "__new__") {
  return {
    text: `zavik.chat.input-draft.${conversationId}`,
    attachments: `zavik.chat.input-attachments.${conversationId}`,
  };
}
