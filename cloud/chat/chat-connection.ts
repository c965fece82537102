/*
 * Runs the JSON-RPC exchange on one WebSocket. A request is parsed, gets its answer function from
 * the page's PageAnswers, may meet an injected fault, and otherwise goes to the handler of its
 * name. Handlers get the connection itself as their caller and use it to follow conversations,
 * whose events then flow to the socket through a second fault step. Closing the socket ends all
 * these subscriptions.
 */
import type { WebSocket } from "ws";
import { z } from "zod";
import type { Dispose } from "#/base/lifetime";
import {
  type ChatMethodName,
  type ChatNotificationName,
  type ChatNotificationParams,
  chatMethods,
  JsonRpcRequest,
  type ReplayedRange,
} from "#/contracts/chat-socket";
import type { User } from "#/contracts/users";
import type { Clock } from "../service";
import type { Caller, ChatMethods } from "./chat-methods";
import type { ChatStreams } from "./chat-streams";
import type { NumberedFrame } from "./conversation-stream";
import type { PageAnswers } from "./page-answers";
import type { SocketFaults } from "./socket-faults";

interface Surroundings {
  readonly methods: Partial<ChatMethods>;
  readonly streams: ChatStreams;
  readonly faults: SocketFaults;
  readonly clock: Clock;
}

/** One socket of a client: reads its requests, and sends it answers and the events of the conversations it follows. */
export class ChatConnection implements Caller {
  readonly user: User;
  readonly #socket: WebSocket;
  readonly #answers: PageAnswers;
  readonly #surroundings: Surroundings;
  /**
   * Holds one subscription per conversation, so following again replays events but doesn't deliver
   * new ones twice.
   */
  readonly #followed = new Map<string, Dispose>();
  /** An event that waits until the next one has overtaken it. */
  #overtaken: NumberedFrame | undefined;

  constructor(user: User, socket: WebSocket, answers: PageAnswers, surroundings: Surroundings) {
    this.user = user;
    this.#socket = socket;
    this.#answers = answers;
    this.#surroundings = surroundings;
    socket.on("message", (data) => {
      this.#receive((data as Buffer).toString()).catch((error: unknown) =>
        console.error("[cloud] not a request", error),
      );
    });
    socket.on("error", () => {}); // the client has gone, as "close" tells too
    socket.on("close", () => {
      for (const unfollow of this.#followed.values()) unfollow();
    });
  }

  /**
   * An arrow function in a field, because handlers take it out of the caller by destructuring and
   * a method would lose its this.
   */
  readonly follow = (conversationId: string, lastSeq?: number): ReplayedRange => {
    const stream = this.#surroundings.streams.of(this.user.uid, conversationId);
    if (!this.#followed.has(conversationId)) {
      this.#followed.set(
        conversationId,
        stream.follow((frame) => this.#deliver(frame)),
      );
    }
    // Without a cursor, Infinity stands in for a position past every event. Replayed frames go
    // straight to the socket, so event faults don't touch them.
    const { frames, range } = stream.replay(lastSeq ?? Infinity);
    for (const { text } of frames) this.#socket.send(text);
    return range;
  };

  /** Sends something that belongs to no conversation, and that nobody replays. */
  readonly tell = <Name extends ChatNotificationName>(
    method: Name,
    params: ChatNotificationParams<Name>,
  ): void => this.#socket.send(JSON.stringify({ jsonrpc: "2.0", method, params }));

  async #receive(text: string): Promise<void> {
    const { id, method, params } = JsonRpcRequest.parse(JSON.parse(text));
    // Called before the first await, so requests register in the order in which they arrive,
    // however long each one takes.
    const answer = this.#answers.expect(id, this.#socket);
    const { faults, clock } = this.#surroundings;
    const fault = faults.takeAnswerFault(method);
    if (fault) await clock.wait(fault.delay);
    if (fault?.cut === "before") return this.#socket.terminate();

    // An error or result set by the fault replaces the call, so the handler doesn't run and
    // changes nothing. A cut "before" also prevents the call, whereas "after" and silent let it
    // take effect and only withhold the answer.
    const outcome =
      fault?.error !== undefined
        ? { error: fault.error }
        : fault?.result !== undefined
          ? { result: fault.result }
          : await this.#call(method, params);
    if (fault?.cut === "after") return this.#socket.terminate();
    if (!fault?.silent) answer(JSON.stringify({ jsonrpc: "2.0", id, ...outcome }));
  }

  async #call(method: string, params: unknown): Promise<{ result: unknown } | { error: object }> {
    const { methods } = this.#surroundings;
    // The own-property test makes a name such as "toString" an unknown method instead of a call to
    // an inherited function.
    const handler = Object.hasOwn(methods, method) && methods[method as ChatMethodName];
    if (!handler) return { error: { code: -32601, message: `Method not found: ${method}` } };
    try {
      const input = chatMethods[method as ChatMethodName].params.parse(params);
      // JSON.stringify drops undefined, which would leave an answer with neither result nor error,
      // so null takes its place.
      return { result: (await handler(input as never, this)) ?? null };
    } catch (error) {
      // Handlers run inside this try as well, so a ZodError thrown by one of them is also reported
      // as invalid params.
      if (error instanceof z.ZodError) {
        return { error: { code: -32602, message: `Invalid params: ${z.prettifyError(error)}` } };
      }
      return { error: { code: -32000, message: (error as Error).message } };
    }
  }

  #deliver(frame: NumberedFrame): void {
    const fault = this.#surroundings.faults.takeEventFault();
    if (fault === "lose") return;
    // Holds one event back at most. If A is held and B comes, B is sent first and then A; if B is
    // to be repeated, the client gets B, B, A. A second "swap" while A waits sends B normally, and
    // a lost B leaves A waiting.
    if (fault === "swap" && !this.#overtaken) {
      this.#overtaken = frame;
      return;
    }
    this.#socket.send(frame.text);
    if (fault === "repeat") this.#socket.send(frame.text);
    if (this.#overtaken) this.#socket.send(this.#overtaken.text);
    this.#overtaken = undefined;
  }
}
