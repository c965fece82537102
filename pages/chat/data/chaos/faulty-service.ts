import type { ConversationDetail, ConversationRecord } from "#/contracts/chat-data/conversation";
import type { ChatMessageRecord } from "#/contracts/chat-data/message";
import type { ChatPart } from "#/contracts/chat-data/part";
import type { ChatMethodParams, JsonRpcRequest, ReplayedRange, StreamCursor } from "#/contracts/chat-socket";
import type { ProcedureName } from "#/contracts/chat-data/procedures";
import type { CallProcedure } from "../data-operations";
import type { Socket } from "../stream/reconnecting-socket";
import type { Random } from "./random";

interface Frame {
  readonly seq: number;
  readonly text: string;
}

/** A conversation as the service has it. */
class ServedConversation {
  readonly messages: ChatMessageRecord[] = [];
  /** Former states, since a reply may be stored later than it was sent. */
  readonly stored: { readonly at: number; readonly messages: string }[] = [];
  buffer: Frame[] = [];
  nextSeq = 0;
  turn: { readonly userMessageId: string; readonly reply: ChatMessageRecord } | undefined;
  lastCompleted: string | undefined;
  readonly record: ConversationRecord;

  constructor(conversationId: string) {
    this.record = { conversationId, userId: "user", chatTools: [], createdAt: 1, updatedAt: 1 };
  }
}

/** How much goes wrong, from 0 to 1 each. */
export interface Faults {
  readonly lose: number;
  readonly repeat: number;
  readonly swap: number;
  /** Requests to the data service that fail. */
  readonly refuse: number;
  /** How far the stored form may lag behind the stream, in milliseconds. */
  readonly storeLagMs: number;
  readonly latencyMs: number;
}

export const noFaults: Faults = { lose: 0, repeat: 0, swap: 0, refuse: 0, storeLagMs: 0, latencyMs: 20 };

/** The chat service on a bad day: events get lost, come twice or late, connections break, and the service restarts. */
export class FaultyService {
  faults = noFaults;
  readonly #random: Random;
  readonly #conversations = new Map<string, ServedConversation>();
  readonly #sockets = new Set<ServedSocket>();
  #messageCount = 0;

  constructor(random: Random) {
    this.#random = random;
  }

  readonly openSocket = (): Socket => {
    const socket = new ServedSocket(
      this.#random,
      () => this.faults,
      (request) => this.#answer(socket, request),
    );
    this.#sockets.add(socket);
    return socket;
  };

  readonly fetch = async (): Promise<Response> => {
    await this.#pass();
    return Response.json({ data: "pod" });
  };

  readonly call = (async (name, input) => {
    await this.#pass();
    if (this.#random.chance(this.faults.refuse)) throw new Error("The data service is not there");
    const answer = this.#answerProcedure(name, input as { conversationId: string });
    await this.#pass();
    return answer;
  }) as CallProcedure;

  create(conversationId: string): void {
    this.#conversations.set(conversationId, new ServedConversation(conversationId));
  }

  get conversationIds(): readonly string[] {
    return [...this.#conversations.keys()];
  }

  /** What every client should show in the end. */
  messagesOf(conversationId: string): readonly ChatMessageRecord[] {
    return this.#get(conversationId).messages;
  }

  get isWriting(): boolean {
    return [...this.#conversations.values()].some(({ turn }) => turn);
  }

  disconnectAll(): void {
    for (const socket of [...this.#sockets]) socket.break();
  }

  /** Nothing goes through any more, but nobody is told. */
  freezeAll(): void {
    for (const socket of this.#sockets) socket.isFrozen = true;
  }

  /** What was under way ends, and what was sent can't be replayed. */
  restart(): void {
    this.disconnectAll();
    for (const conversation of this.#conversations.values()) {
      conversation.buffer = [];
      if (conversation.turn) this.#endTurn(conversation, conversation.turn, "aborted");
    }
  }

  /** Somebody, perhaps on another machine, removes a message and all after it. */
  clearFrom(conversationId: string): void {
    const conversation = this.#get(conversationId);
    const { messages } = conversation;
    const questions = messages.filter(({ role }) => role === "user");
    if (conversation.turn || questions.length === 0) return;
    this.#clear(conversation, messages.indexOf(this.#random.pick(questions)));
  }

  #clearBehind(conversation: ServedConversation, messageId: string): void {
    const index = conversation.messages.findIndex((message) => message.messageId === messageId);
    if (!conversation.turn && index >= 0) this.#clear(conversation, index + 1);
  }

  #clear(conversation: ServedConversation, index: number): void {
    const [first] = conversation.messages.splice(index);
    if (first) this.#publish(conversation, "clearMessages", { fromMessageId: first.messageId });
  }

  #answerProcedure(name: ProcedureName, { conversationId }: { readonly conversationId: string }): unknown {
    switch (name) {
      case "createConversation":
        this.create(conversationId);
        return this.#stored(conversationId);
      case "getConversation":
        return this.#stored(conversationId);
      case "updateConversation":
        return this.#get(conversationId).record;
      case "listConversations":
        return [...this.#conversations.values()].map(({ record }) => record);
      default:
        throw new Error(`${name} has nothing to do with messages`);
    }
  }

  /** Writes a reply, step by step. Ends with it. */
  async writeTurn(conversationId: string, userMessageId = `question-${++this.#messageCount}`): Promise<void> {
    const conversation = this.#get(conversationId);
    if (conversation.turn) return;
    const common = { conversationId, userId: "user", createdAt: 1, updatedAt: 1 };
    const known = conversation.messages.find(({ messageId }) => messageId === userMessageId);
    const question: ChatMessageRecord = known ?? {
      ...common,
      messageId: userMessageId,
      role: "user",
      parts: [{ kind: "text", text: userMessageId }],
      metadata: { turnId: conversation.messages.length },
    };
    const reply: ChatMessageRecord = {
      ...common,
      messageId: `reply-${++this.#messageCount}`,
      role: "assistant",
      parts: [],
      metadata: { userMessageId },
    };
    const turn = { userMessageId, reply };
    conversation.turn = turn;
    const isOver = () => conversation.turn !== turn;

    if (!known) conversation.messages.push(question);
    const { messageId: id, role, parts, metadata } = question;
    this.#publish(conversation, "message", { id, role, parts, metadata });
    await this.#think();
    if (isOver()) return;
    conversation.messages.push(reply);
    this.#publish(conversation, "message", {
      id: reply.messageId,
      role: "assistant",
      userMessageId,
      parts: [],
    });

    for (let left = this.#random.between(1, 5); left > 0; left--) {
      await this.#writePart(conversation, reply, isOver);
      if (isOver()) return;
    }
    const reason = this.#random.pick(["normal", "normal", "aborted", "error"] as const);
    if (reason === "error") this.#setPart(conversation, reply, { kind: "error", errorText: "It failed" });
    this.#endTurn(conversation, turn, reason);
    await this.#think();
    this.#publish(conversation, "summary", { history: { structuredOutputs: [] } });
  }

  async #writePart(
    conversation: ServedConversation,
    reply: ChatMessageRecord,
    isOver: () => boolean,
  ): Promise<void> {
    const id = `part-${reply.parts.length}`;
    const kind = this.#random.pick(["text", "text", "thinking", "tool-call", "preview", "sub-task"] as const);
    if (kind === "text" || kind === "thinking") {
      let text = "";
      this.#setPart(conversation, reply, { kind, id, text });
      for (let left = this.#random.between(3, 40); left > 0; left--) {
        await this.#think();
        if (isOver()) return;
        const delta = this.#random.pick([" the", " cat", " sat", "\n", "ha", " 猫", "。", " on it"]);
        text += delta;
        this.#changePart(reply, { kind, id, text });
        this.#publish(conversation, "delta", { messageId: reply.messageId, partId: id, kind, delta });
        // Whoever stops a reply doesn't finish its sentence.
        if (this.#random.chance(0.01)) return;
      }
      this.#setPart(conversation, reply, { kind, id, text, done: true });
    } else if (kind === "tool-call") {
      this.#setPart(conversation, reply, { kind, id, toolName: "search", status: "running" });
      await this.#think();
      if (isOver()) return;
      this.#setPart(conversation, reply, { kind, id, toolName: "search", status: "complete", output: id });
    } else if (kind === "preview") {
      this.#setPart(conversation, reply, { kind, previews: { [id]: { type: "text", data: id } } });
    } else {
      this.#setPart(conversation, reply, { kind: "sub-task-start", id });
      this.#setPart(conversation, reply, { kind: "complete", reason: "normal", agentId: id });
    }
    await this.#think();
  }

  #setPart(conversation: ServedConversation, reply: ChatMessageRecord, part: ChatPart): void {
    this.#changePart(reply, part);
    this.#publish(conversation, "part", { messageId: reply.messageId, part });
  }

  #changePart(reply: ChatMessageRecord, part: ChatPart): void {
    const id = "id" in part ? part.id : undefined;
    const index = reply.parts.findIndex(
      (each) => id && "id" in each && each.id === id && each.kind === part.kind,
    );
    if (index < 0) reply.parts.push(part);
    else reply.parts[index] = part;
  }

  #endTurn(
    conversation: ServedConversation,
    { userMessageId, reply }: NonNullable<ServedConversation["turn"]>,
    reason: "normal" | "aborted" | "error",
  ): void {
    conversation.turn = undefined;
    conversation.lastCompleted = userMessageId;
    if (!conversation.messages.includes(reply)) return;
    this.#setPart(conversation, reply, { kind: "complete", reason });
  }

  #publish(conversation: ServedConversation, method: string, data: object): void {
    const { conversationId } = conversation.record;
    const seq = conversation.nextSeq++;
    const meta = { seq, eventId: `event-${seq}`, emittedAt: Date.now() };
    const text = JSON.stringify({ jsonrpc: "2.0", method, params: { conversationId, data, meta } });
    conversation.buffer = [...conversation.buffer, { seq, text }].slice(-60);
    conversation.stored.push({ at: Date.now(), messages: JSON.stringify(conversation.messages) });
    for (const socket of this.#sockets) if (socket.followed.has(conversationId)) socket.notify(text);
  }

  /** A reply is stored now and then while it is written; all else at once. */
  #stored(conversationId: string): ConversationDetail {
    const { record, messages, stored } = this.#get(conversationId);
    const asOf = Date.now() - this.#random.between(0, this.faults.storeLagMs);
    const former = JSON.parse(
      stored.findLast(({ at }) => at <= asOf)?.messages ?? "[]",
    ) as ChatMessageRecord[];
    return {
      conversation: record,
      messages: messages.map((message) => {
        if (message.role === "user") return message;
        return {
          ...message,
          parts: former.find(({ messageId }) => messageId === message.messageId)?.parts ?? [],
        };
      }),
    };
  }

  async #answer(socket: ServedSocket, { method, params }: JsonRpcRequest): Promise<unknown> {
    if (method === "chat.resumeStream") {
      const { cursors } = params as { cursors: StreamCursor[] };
      return {
        replayed: cursors
          .filter(({ conversationId }) => this.#conversations.has(conversationId))
          .map((cursor) => this.#replay(socket, cursor)),
      };
    }
    if (method === "chat.completion") {
      const { conversationId, userMessageId } = params as ChatMethodParams<typeof method>;
      socket.followed.add(conversationId);
      await this.writeTurn(conversationId, userMessageId);
    }
    if (method === "chat.resendMessage") {
      const { conversationId, userMessage } = params as ChatMethodParams<typeof method>;
      socket.followed.add(conversationId);
      this.#clearBehind(this.#get(conversationId), userMessage.id);
      await this.writeTurn(conversationId, userMessage.id);
    }
    if (method === "chat.abort") {
      const { messageId } = params as ChatMethodParams<typeof method>;
      for (const conversation of this.#conversations.values()) {
        const { turn } = conversation;
        if (turn?.userMessageId === messageId) this.#endTurn(conversation, turn, "aborted");
      }
    }
    return null;
  }

  #replay(socket: ServedSocket, { conversationId, lastSeq }: StreamCursor): ReplayedRange {
    socket.followed.add(conversationId);
    const { buffer, nextSeq, turn, lastCompleted } = this.#get(conversationId);
    const missed = buffer.filter(({ seq }) => seq > lastSeq);
    for (const { text } of missed) socket.reply(text);
    const isComplete = lastSeq >= nextSeq - 1 || missed[0]?.seq === lastSeq + 1;
    return {
      conversationId,
      fromSeq: missed[0]?.seq ?? lastSeq + 1,
      toSeq: nextSeq - 1,
      count: missed.length,
      ...(!isComplete && { truncated: true }),
      ...(turn
        ? { streamState: "active" as const, activeUserMessageId: turn.userMessageId }
        : { streamState: "completed" as const, lastCompletedUserMessageId: lastCompleted }),
    };
  }

  #get(conversationId: string): ServedConversation {
    const conversation = this.#conversations.get(conversationId);
    if (!conversation) throw Object.assign(new Error(`There is no ${conversationId}`), { status: 404 });
    return conversation;
  }

  async #think(): Promise<void> {
    await later(this.#random.between(1, 60));
  }

  async #pass(): Promise<void> {
    await later(this.#random.between(1, this.faults.latencyMs));
  }
}

/** The client's end of one connection, with the service behind it. What one side sends arrives in order. */
class ServedSocket implements Socket {
  onopen: Socket["onopen"] = null;
  onmessage: Socket["onmessage"] = null;
  onerror: Socket["onerror"] = null;
  onclose: Socket["onclose"] = null;
  readyState: Socket["readyState"] = 0;
  isFrozen = false;
  /** The conversations whose events go this way. */
  readonly followed = new Set<string>();

  readonly #random: Random;
  readonly #faults: () => Faults;
  readonly #answer: (request: JsonRpcRequest) => Promise<unknown>;
  #lastArrival = 0;
  /** An event that waits until the next one has overtaken it. */
  #overtaken: string | undefined;

  constructor(random: Random, faults: () => Faults, answer: (request: JsonRpcRequest) => Promise<unknown>) {
    this.#random = random;
    this.#faults = faults;
    this.#answer = answer;
    this.#arrive(() => {
      if (random.chance(faults().refuse)) return this.break();
      this.readyState = 1;
      this.onopen?.call(null as never, new Event("open"));
    });
  }

  /** From the client. */
  send(text: string): void {
    const request = JSON.parse(text) as JsonRpcRequest;
    this.#arrive(async () => {
      const answer = await this.#answer(request).then(
        (result) => ({ result }),
        (error: Error) => ({ error: { code: -32000, message: error.message } }),
      );
      this.reply(JSON.stringify({ jsonrpc: "2.0", id: request.id, ...answer }));
    });
  }

  /** To the client, in any case. */
  reply(text: string): void {
    this.#arrive(() => this.onmessage?.call(null as never, new MessageEvent("message", { data: text })));
  }

  /** An event, which may be lost, repeated or overtaken. */
  notify(text: string): void {
    const { lose, repeat, swap } = this.#faults();
    if (this.#random.chance(lose)) return;
    if (!this.#overtaken && this.#random.chance(swap)) {
      this.#overtaken = text;
      return;
    }
    this.reply(text);
    if (this.#random.chance(repeat)) this.reply(text);
    if (this.#overtaken) this.reply(this.#overtaken);
    this.#overtaken = undefined;
  }

  break(): void {
    if (this.readyState === 3) return;
    this.readyState = 3;
    this.onclose?.call(null as never, { code: 1006, reason: "", wasClean: false } as CloseEvent);
  }

  close(): void {
    this.readyState = 3;
  }

  #arrive(then: () => void): void {
    this.#lastArrival = Math.max(
      this.#lastArrival,
      Date.now() + this.#random.between(1, this.#faults().latencyMs),
    );
    setTimeout(() => {
      if (this.readyState !== 3 && !this.isFrozen) then();
    }, this.#lastArrival - Date.now());
  }
}

function later(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}
