import { tryParseJson } from "#/base/json";
import { forgetStored, pageStorage } from "#/base/page-storage";
import { draftPrefix } from "#/pages/client/chat-drafts";
import { pageSignals } from "#/pages/client/page-signals";
import type { AttachmentRef } from "#/pages/client/records/part";
import { readAttachmentRefs } from "../../data/attachment-ref";

/** What an example has put into the sender. */
export interface ChosenExample {
  /** Absent where it isn't one of an agent. */
  readonly agentId?: string | undefined;
  readonly text: string;
  readonly attachments: readonly AttachmentRef[];
}

/** What somebody has written in a conversation and not sent yet. */
export interface SenderDraft {
  readonly text: string;
  readonly attachments: readonly AttachmentRef[];
  /** Files that were not uploaded when the conversation was left. Only the page itself remembers them. */
  readonly unfinishedFiles: readonly File[];
  /** What of it is an example's. Only the page itself remembers this, too. */
  readonly example?: ChosenExample | undefined;
}

/** To store a longer text takes so long that it waits for a rest in the typing. */
const quickLength = 20_000;
const restMs = 500;

/** The drafts of all conversations. They outlive a reload of the page. */
class SenderDrafts {
  readonly #drafts = new Map<string | undefined, SenderDraft>();
  readonly #storage = pageStorage("sessionStorage");
  /** A long text that is still to be stored. */
  #waiting: { readonly key: string; readonly text: string; readonly timer: Timer } | undefined;

  constructor() {
    pageSignals.onHide(() => this.#writeWaiting());
  }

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
    const { text: key } = keysOf(conversationId);
    if (this.#waiting?.key === key) this.#takeWaiting();
    else this.#writeWaiting();
    if (text.length <= quickLength) return this.#write(key, text);
    this.#waiting = { key, text, timer: setTimeout(() => this.#writeWaiting(), restMs) };
  }

  saveAttachments(
    conversationId: string | undefined,
    { attachments, unfinishedFiles, example }: Omit<SenderDraft, "text">,
  ): void {
    this.#remember(conversationId, { attachments, unfinishedFiles, example });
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
    this.#takeWaiting();
    this.#drafts.clear();
    const { text, attachments } = keysOf("");
    for (const prefix of [text, attachments]) forgetStored(this.#storage, prefix);
  }

  #remember(conversationId: string | undefined, changes: Partial<SenderDraft>): void {
    this.#drafts.set(conversationId, { ...this.load(conversationId), ...changes });
  }

  #takeWaiting() {
    const waiting = this.#waiting;
    clearTimeout(waiting?.timer);
    this.#waiting = undefined;
    return waiting;
  }

  #writeWaiting(): void {
    const waiting = this.#takeWaiting();
    if (waiting) this.#write(waiting.key, waiting.text);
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

type Timer = ReturnType<typeof setTimeout>;

/** The page's own. */
export const senderDrafts = new SenderDrafts();

function keysOf(conversationId = "__new__") {
  return {
    text: `${draftPrefix}input-draft.${conversationId}`,
    attachments: `${draftPrefix}input-attachments.${conversationId}`,
  };
}
