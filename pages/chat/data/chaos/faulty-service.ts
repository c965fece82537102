import { sleep } from "#/base/sleep";
import type { ProcedureName } from "#/contracts/chat-data/procedures";
import type { ChatMethodParams, JsonRpcRequest } from "#/contracts/chat-socket";
import type { CallProcedure } from "#/pages/client/call-procedure";
import type { Socket } from "../transport/reconnecting-socket";
import { noFaults } from "./faults";
import type { Random } from "./random";
import { ServedConversation } from "./served-conversation";
import { ServedSocket } from "./served-socket";

/** The chat service on a bad day: events get lost, come twice or late, connections break, and the service restarts. */
export class FaultyService {
  faults = noFaults;
  readonly conversations = new Map<string, ServedConversation>();
  readonly #random: Random;
  readonly #sockets = new Set<ServedSocket>();

  constructor(random: Random) {
    this.#random = random;
  }

  readonly openSocket = (): Socket => {
    const socket: ServedSocket = new ServedSocket({
      random: this.#random,
      faults: () => this.faults,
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

  readonly call = (async (name, input) => {
    await this.#travel();
    if (this.#random.chance(this.faults.refuse)) throw new Error("The data service is not there");
    const answer = this.#answerProcedure(name, (input as { conversationId: string }).conversationId);
    await this.#travel();
    return answer;
  }) as CallProcedure;

  create(conversationId: string): ServedConversation {
    const conversation = new ServedConversation(conversationId, this.#random, (frame) => {
      for (const socket of this.#sockets) if (socket.followed.has(conversationId)) socket.notify(frame);
    });
    this.conversations.set(conversationId, conversation);
    return conversation;
  }

  get isWriting(): boolean {
    return [...this.conversations.values()].some(({ answering }) => answering !== undefined);
  }

  disconnectAll(): void {
    for (const socket of this.#sockets) socket.break();
    this.#sockets.clear();
  }

  freezeAll(): void {
    for (const socket of this.#sockets) socket.isFrozen = true;
  }

  /** What was being written ends, and what was sent can't be replayed. */
  restart(): void {
    this.disconnectAll();
    for (const conversation of this.conversations.values()) {
      conversation.forgetEvents();
      conversation.end("aborted");
    }
  }

  #answerProcedure(name: ProcedureName, conversationId: string): unknown {
    switch (name) {
      case "createConversation":
        return this.create(conversationId).detail(0);
      case "getConversation":
        return this.#get(conversationId).detail(this.#random.between(0, this.faults.storeLagMs));
      case "updateConversation":
        return this.#get(conversationId).record;
      case "listConversations":
        return [...this.conversations.values()].map(({ record }) => record);
      default:
        throw new Error(`${name} has nothing to do with messages`);
    }
  }

  async #answer(socket: ServedSocket, { method, params }: JsonRpcRequest): Promise<unknown> {
    switch (method) {
      case "chat.resumeStream": {
        const { cursors } = params as ChatMethodParams<typeof method>;
        const known = cursors.filter(({ conversationId }) => this.conversations.has(conversationId));
        const replayed = known.map(({ conversationId, lastSeq }) => {
          socket.followed.add(conversationId);
          const { frames, range } = this.#get(conversationId).replay(lastSeq);
          for (const frame of frames) socket.tell(frame);
          return range;
        });
        return { replayed };
      }
      case "chat.completion": {
        const { conversationId, userMessageId } = params as ChatMethodParams<typeof method>;
        socket.followed.add(conversationId);
        return this.#get(conversationId).answer(userMessageId);
      }
      case "chat.resendMessage": {
        const { conversationId, userMessage } = params as ChatMethodParams<typeof method>;
        socket.followed.add(conversationId);
        const conversation = this.#get(conversationId);
        const index = conversation.messages.findIndex(({ messageId }) => messageId === userMessage.id);
        if (index >= 0) conversation.clearFrom(index + 1);
        return conversation.answer(userMessage.id);
      }
      case "chat.abort": {
        const { messageId } = params as ChatMethodParams<typeof method>;
        for (const conversation of this.conversations.values()) {
          if (conversation.answering === messageId) conversation.end("aborted");
        }
      }
    }
    return null;
  }

  #get(conversationId: string): ServedConversation {
    const conversation = this.conversations.get(conversationId);
    if (!conversation) throw Object.assign(new Error(`There is no ${conversationId}`), { status: 404 });
    return conversation;
  }

  #travel(): Promise<void> {
    return sleep(this.#random.between(1, this.faults.latencyMs));
  }
}
