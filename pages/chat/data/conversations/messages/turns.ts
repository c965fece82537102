import { ReactiveMap } from "#/base/reactive-map";
import type { TurnNews } from "../../transport/chat-backend";
import { isLocalMessage } from "../../transport/plain-message";
import type { ChatMessage } from "./chat-message";
import { hearNews, isUntaken, lastReplyTo, type Turn, turnState } from "./turn";

/** A request for an answer to a user's message. */
interface TurnRequest {
  readonly conversationId: string;
  readonly userMessageId: string;
  /** Makes it once more, since the service never got it. */
  readonly repeat: () => void;
}

interface KnownTurn extends Turn, Partial<TurnRequest> {
  readonly conversationId: string;
  readonly userMessageId: string;
  /** Why its request failed. */
  readonly failure?: string;
}

type TurnOutcome = Pick<KnownTurn, "request" | "failure">;

interface TurnsOptions {
  /** Nothing for a conversation that is gone. */
  readonly messagesOf: (conversationId: string) => readonly ChatMessage[] | undefined;
  /** Shows why a turn has failed, or takes that away because it goes on or has ended well. */
  readonly showFailure: (conversationId: string, userMessageId: string, failure: string | undefined) => void;
  /** Another message is being answered in the conversation, or none any more. */
  readonly onChanged: (conversationId: string) => void;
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

  /** An answer is asked for. What becomes of the request is told with the result, and counts until the next one. */
  begin(turnRequest: TurnRequest): (outcome: TurnOutcome) => void {
    const { messagesOf, showFailure } = this.#options;
    const { conversationId, userMessageId } = turnRequest;
    showFailure(conversationId, userMessageId, undefined);
    const messages = messagesOf(conversationId) ?? [];
    const isRepeated = messages.some((message) => message.id === userMessageId && !isLocalMessage(message));
    const formerReplyId = lastReplyTo(userMessageId, messages)?.id;
    const asked = { request: "open", isRepeated, formerReplyId, heardAt: this.#now() } as const;
    this.#turns.set(userMessageId, { ...turnRequest, ...asked });
    this.review();
    return (outcome) => {
      if (this.#turns.get(userMessageId)?.repeat === turnRequest.repeat) this.change(userMessageId, outcome);
    };
  }

  /** Something of an answer has come, whoever asked for it. Takes effect with the next review. */
  hear(conversationId: string, userMessageId: string): void {
    const turn = this.#turns.get(userMessageId);
    const heard = { isCompleted: false, heardAt: this.#now() };
    this.#turns.set(userMessageId, { conversationId, userMessageId, request: "none", ...turn, ...heard });
  }

  /** Notes what has become known of a turn, unless it has ended before. */
  change(userMessageId: string, known: TurnOutcome | Pick<Turn, "stopped">): void {
    const turn = this.#turns.get(userMessageId);
    if (turn) this.#turns.set(userMessageId, { ...turn, ...known });
    this.review();
  }

  /** The service has told how far it is with a conversation. */
  hearNews(conversationId: string, news: TurnNews): void {
    const { streamState, activeUserMessageId } = news;
    if (streamState === "active" && activeUserMessageId) this.hear(conversationId, activeUserMessageId);
    const messages = this.#options.messagesOf(conversationId) ?? [];
    const untaken: KnownTurn[] = [];
    for (const turn of this.#turns.values()) {
      if (turn.conversationId !== conversationId) continue;
      const isRunning = turnState(turn, messages, this.#now()) === "running";
      if (isRunning && isUntaken(turn, messages, news)) untaken.push(turn);
      else this.#turns.set(turn.userMessageId, { ...turn, ...hearNews(turn, news, this.#now()) });
    }
    this.review();
    for (const { repeat } of untaken) repeat?.();
  }

  /**
   * Looks anew at which turns are running: after the messages have changed, and now and then, since silence ends a turn
   * too.
   */
  review(): void {
    const { messagesOf, showFailure, onChanged } = this.#options;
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
    const former = new Map(this.running);
    this.running.replace(running);
    for (const conversationId of new Set([...former.keys(), ...running.keys()])) {
      if (former.get(conversationId) !== running.get(conversationId)) onChanged(conversationId);
    }
  }
}
