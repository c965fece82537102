/*
 * Acts as the chat server in memory, reached through sockets, a lookup by `fetch` and procedure
 * calls. Socket requests end up in `#answer` and data requests in `#answerProcedure`; both work on
 * the same map of conversations, which write their replies themselves and hand each event back as
 * a frame for the sockets that follow them. Failures and delays are drawn from one shared `Random`
 * according to `faults`, and a restart adds periods in which connections or requests are refused.
 * What was taken in, sent twice or fetched is kept on record.
 */
import { sleep } from "#/base/sleep";
import type { ProcedureInput, ProcedureName } from "#/contracts/chat-data/procedures";
import type { ChatMethodParams, JsonRpcRequest } from "#/contracts/chat-socket";
import type { CallProcedure } from "#/pages/client/call-procedure";
import type { ConversationRecord } from "#/pages/client/records/conversation";
import { RequestError } from "#/pages/client/request-error";
import type { Socket } from "../transport/reconnecting-socket";
import { noFaults } from "./faults";
import type { Random } from "./random";
import { ServedConversation } from "./served-conversation";
import { ServedSocket } from "./served-socket";

/** The service refuses a message with this text. */
export const refusedInput = "Something forbidden";

/** The chat service on a bad day: events get lost, come twice or late, connections break, and the service restarts. */
export class FaultyService {
  faults = noFaults;
  readonly conversations = new Map<string, ServedConversation>();
  /** The messages that it was sent and has taken in. */
  readonly taken = new Set<string>();
  /** Those that it was sent again although they stood there. */
  readonly doubled: string[] = [];
  /** When each conversation was fetched whole. */
  readonly #fetches = new Map<string, number[]>();
  readonly #random: Random;
  readonly #sockets = new Set<ServedSocket>();
  /**
   * Both limits are compared with `Date.now()`, so 0 lies in the past and refuses nothing before
   * the first restart.
   */
  #refusesConnectionsUntil = 0;
  #refusesRequestsUntil = 0;

  constructor(random: Random) {
    this.#random = random;
  }

  /**
   * An arrow function, like `fetch` and `call`, because callers take it off the object and call it
   * alone; a plain method would lose `this` then.
   */
  readonly openSocket = (): Socket => {
    const socket: ServedSocket = new ServedSocket({
      random: this.#random,
      faults: () => {
        const { faults } = this;
        return Date.now() < this.#refusesConnectionsUntil ? { ...faults, refuse: 1 } : faults;
      },
      answer: (request) => this.#answer(socket, request),
    });
    this.#sockets.add(socket);
    return socket;
  };

  /** Finds the part of the service that serves the user. */
  readonly fetch = async (): Promise<Response> => {
    await this.#travel();
    return Response.json({ data: "pod" });
  };

  /**
   * A refusal leaves the conversations untouched, but a lost answer comes after the work was done,
   * so a caller who tries again can meet its own first attempt: a repeated `createConversation`
   * gets a 409.
   */
  readonly call = (async (name, input) => {
    const random = this.#random;
    await this.#travelSlowly();
    const mishap = random.chance(this.faults.refuse)
      ? random.pick(["refusal", "late refusal", "lost answer"] as const)
      : undefined;
    if (mishap === "late refusal") await sleep(random.between(1000, 15_000));
    // Looked up after the delays, so a request sent before a restart is refused too if it arrives
    // during the outage.
    const isDown = Date.now() < this.#refusesRequestsUntil;
    if (isDown || mishap?.includes("refusal")) throw new Error("The data service is not there");
    // Copied before the way back, since the records go on changing while a reply is written. The
    // client gets the state at this moment and shares no object with the service.
    const answer = structuredClone(
      this.#answerProcedure(name, input as ProcedureInput<"updateConversation">),
    );
    await this.#travelSlowly();
    if (mishap) throw new Error("The answer was lost");
    return answer;
  }) as CallProcedure;

  create(conversationId: string, fields: Partial<ConversationRecord> = {}): ServedConversation {
    const conversation = new ServedConversation(conversationId, this.#random, (frame) => {
      // The sockets are gone through anew for each event, so connections opened after the
      // conversation was created are reached as well.
      for (const socket of this.#sockets) if (socket.followed.has(conversationId)) socket.notify(frame);
    });
    conversation.record = { ...conversation.record, ...fields };
    this.conversations.set(conversationId, conversation);
    return conversation;
  }

  /** How often one conversation was fetched within twenty seconds. */
  get mostFetches(): number {
    // Each fetch opens a window of twenty seconds, and the fullest one counts. Fetches at 0, 5, 19
    // and 21 seconds give 3, 3, 2 and 1, so the result is 3.
    const counts = [...this.#fetches.values()].flatMap((times) =>
      times.map((from) => times.filter((at) => at >= from && at < from + 20_000).length),
    );
    return Math.max(0, ...counts);
  }

  /** Replies are being written, and don't wait for a user. */
  get isWriting(): boolean {
    return [...this.conversations.values()].some(({ answering, question }) => answering && !question);
  }

  /** Breaks each connection, or most. */
  disconnect(share = 1): void {
    for (const socket of this.#sockets) {
      if (!this.#random.chance(share)) continue;
      socket.break();
      this.#sockets.delete(socket);
    }
  }

  /** Nothing goes through most connections any more, but nobody is told. */
  freeze(): void {
    // Frozen sockets stay in the set, so they are still given events and can be broken later.
    for (const socket of this.#sockets) if (this.#random.chance(0.7)) socket.isFrozen = true;
  }

  /** What was being written ends, and what was sent can't be replayed. */
  restart(): void {
    // Connections go first, so that the old ones are no longer notified when the replies end
    // below.
    this.disconnect();
    this.#refusesConnectionsUntil = Date.now() + this.#random.between(0, 10_000);
    // The data service may go on meanwhile.
    if (this.#random.chance(0.5)) this.#refusesRequestsUntil = this.#refusesConnectionsUntil;
    for (const conversation of this.conversations.values()) {
      // Must precede `end`, whose closing event then stays replayable. A client that had seen 9 of
      // 12 events gets number 13 alone, in a range marked as truncated.
      conversation.forgetEvents();
      conversation.end("aborted");
    }
  }

  #answerProcedure(name: ProcedureName, input: ProcedureInput<"updateConversation">): unknown {
    const { conversationId, updates } = input;
    switch (name) {
      case "createConversation":
        if (this.conversations.has(conversationId)) throw new RequestError("It exists already", 409);
        return this.create(conversationId, input as Partial<ConversationRecord>).detail(0);
      case "getConversation":
        this.#fetches.set(conversationId, [...(this.#fetches.get(conversationId) ?? []), Date.now()]);
        return this.#get(conversationId).detail(this.#random.between(0, this.faults.storeLagMs));
      case "updateConversation": {
        const conversation = this.#get(conversationId);
        conversation.record = { ...conversation.record, ...updates } as typeof conversation.record;
        return conversation.record;
      }
      case "listConversations":
        return [...this.conversations.values()].map(({ record }) => record);
      default:
        throw new Error(`${name} has nothing to do with messages`);
    }
  }

  async #answer(socket: ServedSocket, { method, params }: JsonRpcRequest): Promise<unknown> {
    switch (method) {
      case "chat.resumeStream": {
        if (this.#random.chance(this.faults.refuse)) {
          throw new Error(this.#random.pick(["Temporarily unavailable", "Broken"]));
        }
        const { cursors } = params as ChatMethodParams<typeof method>;
        // Unknown conversations are left out of the answer instead of failing the whole request.
        const known = cursors.filter(({ conversationId }) => this.conversations.has(conversationId));
        const replayed = known.map(({ conversationId, lastSeq }) => {
          // Nothing is awaited between following and replaying, so no event can fall between the
          // last replayed frame and the first live one.
          socket.followed.add(conversationId);
          const { frames, range } = this.#get(conversationId).replay(lastSeq);
          for (const frame of frames) socket.tell(frame);
          return range;
        });
        return { replayed };
      }
      case "chat.ackStream": {
        // Clients forget what they have acknowledged.
        const { acks } = params as ChatMethodParams<typeof method>;
        // Without a lag, what was written so far counts as stored, so the next fetch holds what
        // the client has dropped.
        for (const { conversationId } of acks) this.conversations.get(conversationId)?.store(0);
        return null;
      }
      case "chat.completion": {
        const { conversationId, userMessageId, input } = params as ChatMethodParams<typeof method>;
        // Thrown before `taken` is touched, so a refused message doesn't count as taken in.
        if (input === refusedInput) throw new Error("Payment required");
        socket.followed.add(conversationId);
        this.taken.add(userMessageId);
        const conversation = this.#get(conversationId);
        // Must come before `answer`, which adds a new message at once; after it, each message
        // would look doubled.
        if (conversation.messages.some(({ messageId }) => messageId === userMessageId)) {
          this.doubled.push(userMessageId);
        }
        // Settles when the reply is over, not when the message is taken in.
        return conversation.answer(userMessageId);
      }
      case "chat.resendMessage": {
        const { conversationId, userMessage } = params as ChatMethodParams<typeof method>;
        socket.followed.add(conversationId);
        const conversation = this.#get(conversationId);
        const index = conversation.messages.findIndex(({ messageId }) => messageId === userMessage.id);
        // `clearFrom` does nothing while a reply is being written, so that reply has to end first.
        conversation.end("aborted");
        // Keeps the message and drops what follows: resending the first of [q1, r1, q2, r2] calls
        // `clearFrom(1)` and leaves [q1]. An unknown message gives -1, which without the check
        // would clear everything; `answer` then adds it.
        if (index >= 0) conversation.clearFrom(index + 1);
        return conversation.answer(userMessage.id);
      }
      case "chat.continue": {
        const { conversationId, requestPart, payload } = params as ChatMethodParams<typeof method>;
        const { id = "" } = requestPart as { id?: string };
        if (payload.type === "error") throw new Error("Nobody has refused to answer");
        this.#get(conversationId).answerQuestion(id, payload.payload);
        return null;
      }
      case "chat.abort": {
        const { messageId } = params as ChatMethodParams<typeof method>;
        for (const conversation of this.conversations.values()) {
          if (conversation.answering === messageId) conversation.end("aborted");
        }
        return null;
      }
      case "chat.generateText":
        return '{ "title": "A title" }';
    }
    return null;
  }

  #get(conversationId: string): ServedConversation {
    const conversation = this.conversations.get(conversationId);
    if (!conversation) throw new RequestError(`There is no ${conversationId}`, 404);
    return conversation;
  }

  async #travelSlowly(): Promise<void> {
    await this.#travel();
    // `call` goes this way before and after its work, so this delay can strike twice and add up to
    // twenty seconds.
    if (this.#random.chance(this.faults.late)) await sleep(this.#random.between(0, 10_000));
  }

  #travel(): Promise<void> {
    return sleep(this.#random.between(1, this.faults.latencyMs));
  }
}
