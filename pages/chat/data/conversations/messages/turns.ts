import { ReactiveMap } from "#/base/reactive-map";
import type { ReplayedRange } from "#/contracts/chat-socket";
import type { ChatMessage } from "./chat-message";
import { lastReplyTo, resumeTurn, type Turn, turnState } from "./turn";

interface KnownTurn extends Turn {
  readonly conversationId: string;
  /** Why its request failed. */
  readonly failure?: string;
}

interface TurnsOptions {
  /** Nothing for a conversation that is gone. */
  readonly messagesOf: (conversationId: string) => readonly ChatMessage[] | undefined;
  /** Shows why a turn has failed, or takes that away because it goes on or has ended well. */
  readonly showFailure: (conversationId: string, userMessageId: string, failure: string | undefined) => void;
  readonly now?: () => number;
}

/** Knows every turn that may be running. */
export class Turns {
  /** The conversations that are being answered, each with the user's message that the answer is for. */
  readonly running = new ReactiveMap<string, string>();

  readonly #turns = new Map<string, KnownTurn>();
  readonly #options: TurnsOptions;
  readonly #now: () => number;

  constructor(options: TurnsOptions) {
    this.#options = options;
    this.#now = options.now ?? Date.now;
  }

  get(userMessageId: string): Turn | undefined {
    return this.#turns.get(userMessageId);
  }

  /** An answer is asked for. */
  begin(conversationId: string, userMessageId: string): void {
    const { messagesOf, showFailure } = this.#options;
    showFailure(conversationId, userMessageId, undefined);
    const formerReplyId = lastReplyTo(userMessageId, messagesOf(conversationId) ?? [])?.id;
    const asked = { request: "open", formerReplyId, heardAt: this.#now() } as const;
    this.#turns.set(userMessageId, { conversationId, userMessageId, ...asked });
    this.review();
  }

  /** Something of an answer has come, whoever asked for it. Takes effect with the next review. */
  hear(conversationId: string, userMessageId: string): void {
    const turn = this.#turns.get(userMessageId);
    const service = turn?.service === "completed" ? undefined : turn?.service;
    const heard = { service, heardAt: this.#now() };
    this.#turns.set(userMessageId, { conversationId, userMessageId, request: "none", ...turn, ...heard });
  }

  /** Notes what has become known of a turn, unless it has ended before. */
  change(userMessageId: string, known: Pick<Partial<KnownTurn>, "request" | "failure" | "stopped">): void {
    const turn = this.#turns.get(userMessageId);
    if (turn) this.#turns.set(userMessageId, { ...turn, ...known });
    this.review();
  }

  /** The service has told after a reconnection how far it is with a conversation. */
  resume(conversationId: string, range: ReplayedRange): void {
    const { streamState, activeUserMessageId } = range;
    if (streamState === "active" && activeUserMessageId) this.hear(conversationId, activeUserMessageId);
    for (const turn of this.#turns.values()) {
      if (turn.conversationId !== conversationId) continue;
      this.#turns.set(turn.userMessageId, { ...turn, ...resumeTurn(turn, range) });
    }
    this.review();
  }

  /**
   * Looks anew at which turns are running: after the messages have changed, and now and then, since silence ends a turn
   * too.
   */
  review(): void {
    const { messagesOf, showFailure } = this.#options;
    const running = new Map<string, string>();
    for (const turn of this.#turns.values()) {
      const { conversationId, userMessageId, request, stopped, failure } = turn;
      const messages = messagesOf(conversationId);
      const state = messages ? turnState(turn, messages, this.#now()) : "ended";
      if (state === "running") running.set(conversationId, userMessageId);
      if (failure !== undefined) {
        showFailure(conversationId, userMessageId, state === "failed" ? failure : undefined);
      }
      // An open request may bring another reply, and a stopped turn mustn't begin anew.
      if (state === "ended" && request !== "open" && !stopped) this.#turns.delete(userMessageId);
    }
    this.running.replace(running);
  }
}
