/*
 * Drives a cloud from tests over HTTP for procedures and over one WebSocket for chat methods.
 * Requests are matched to their answers by id, while notifications pass a sequence check and are
 * then folded into the message list. When the socket closes unexpectedly, a new connection resumes
 * after the last sequence number seen. Open questions in a reply are answered automatically, so a
 * test can simply wait for the reply to finish.
 */
import { WebSocket } from "ws";
import type { ChatPart } from "#/contracts/chat-data/part";
import type { ProcedureInput, ProcedureName, ProcedureOutput } from "#/contracts/chat-data/procedures";
import {
  type ChatMethodName,
  type ChatMethodParams,
  type ChatMethodResult,
  type ChatNotificationName,
  type ChatNotificationParams,
  chatNotifications,
} from "#/contracts/chat-socket";
import type { Cloud } from "../start-cloud";
import { signInTo } from "../test-sign-in";

interface Message {
  readonly messageId: string;
  parts: ChatPart[];
}

/**
 * Either an answer, which has an id and a result or error, or a notification, which has a method
 * and params. The absence of a method is what marks an answer.
 */
interface Frame {
  readonly id?: number;
  readonly method?: ChatNotificationName;
  readonly params?: unknown;
  readonly result?: unknown;
  readonly error?: { readonly message: string };
}

/**
 * A small client for tests: it folds a conversation's events into messages as the real one does, and comes back by
 * itself when its connection is lost.
 */
export class TestClient {
  /** What the events of the conversation add up to. */
  readonly messages: Message[] = [];
  readonly conversationId = crypto.randomUUID();
  connections = 0;
  readonly #cookie: string;
  /**
   * Stays the same across reconnections, so each new socket presents the same session.
   */
  readonly #sessionId = crypto.randomUUID();
  readonly #pending = new Map<number, { resolve: (result: never) => void; reject: (error: Error) => void }>();
  #cloud: Cloud;
  /**
   * Replaced at each reconnection. It resolves only after the ping and any resume are answered, so
   * calls made meanwhile wait for a connection that has caught up.
   */
  #socket: Promise<WebSocket>;
  #lastId = 1;
  /**
   * The highest sequence number folded so far; -1 means that no event has come yet and there is
   * nothing to resume. One number is enough because the client follows a single conversation.
   */
  #lastSeq = -1;
  #closed = false;

  private constructor(cloud: Cloud, cookie: string) {
    this.#cloud = cloud;
    this.#cookie = cookie;
    this.#socket = this.#connect();
  }

  static async signIn(cloud: Cloud, uid = "alex"): Promise<TestClient> {
    return new TestClient(cloud, await signInTo(cloud.settings.webAppURL, uid));
  }

  async procedure<Name extends ProcedureName>(
    name: Name,
    input: ProcedureInput<Name>,
  ): Promise<ProcedureOutput<Name>> {
    const url = `${this.#cloud.settings.endpoints.PROD.chatDataServiceURL}/${name}`;
    const answer = await fetch(url, {
      method: "POST",
      headers: { cookie: this.#cookie },
      body: JSON.stringify(input),
    });
    if (!answer.ok) throw new Error(await answer.text());
    return (await answer.json()) as ProcedureOutput<Name>;
  }

  async call<Name extends ChatMethodName>(
    method: Name,
    params: ChatMethodParams<Name>,
  ): Promise<ChatMethodResult<Name>> {
    return this.#send(await this.#socket, method, params);
  }

  /** Says something in the client's conversation and waits for the end of the reply. */
  async say(input: string): Promise<void> {
    await this.call("chat.completion", {
      conversationId: this.conversationId,
      userMessageId: crypto.randomUUID(),
      input,
    });
  }

  /** Goes on at another cloud, where the old one was. */
  moveTo(cloud: Cloud): void {
    // The open socket is left alone. The new address counts from the next procedure call and the
    // next connection.
    this.#cloud = cloud;
  }

  close(): void {
    // Must be set before the socket closes, or the "close" handler would connect again.
    this.#closed = true;
    void this.#socket.then((socket) => socket.close());
  }

  async #connect(): Promise<WebSocket> {
    const url = `${this.#cloud.settings.endpoints.PROD.chatRouterWsURL}?sessionId=${this.#sessionId}`;
    const socket = new WebSocket(url, { headers: { cookie: this.#cookie } });
    socket.on("message", (data) => this.#receive(JSON.parse((data as Buffer).toString()) as Frame));
    socket.on("error", () => {}); // "close" follows
    socket.on("close", () => {
      if (!this.#closed) this.#socket = this.#connect();
    });
    await new Promise((resolve) => void socket.on("open", resolve));
    this.connections++;
    // Sent straight on the new socket: going through call() would wait for the very promise that
    // this method has yet to resolve.
    await this.#send(socket, "ping", undefined);
    const { conversationId } = this;
    // With a last number of 7, the service is asked to go on after event 7; a client that has seen
    // nothing skips this.
    if (this.#lastSeq >= 0) {
      await this.#send(socket, "chat.resumeStream", {
        cursors: [{ conversationId, lastSeq: this.#lastSeq }],
      });
    }
    return socket;
  }

  #send<Name extends ChatMethodName>(
    socket: WebSocket,
    method: Name,
    params: ChatMethodParams<Name>,
  ): Promise<ChatMethodResult<Name>> {
    const id = ++this.#lastId;
    socket.send(JSON.stringify({ jsonrpc: "2.0", id, method, params }));
    // The promise runs its callback at once, so the request is registered before any answer can be
    // handled.
    return new Promise((resolve, reject) => void this.#pending.set(id, { resolve, reject }));
  }

  #receive({ id = 0, method, params, result, error }: Frame): void {
    if (!method) {
      const request = this.#pending.get(id);
      if (error) request?.reject(new Error(error.message));
      else request?.resolve(result as never);
      return;
    }
    const { meta } = chatNotifications[method].parse(params) as ChatNotificationParams<"message">;
    // Drops what was already folded, such as events sent twice or replayed: after 7, another 6 or
    // 7 is ignored and 8 is taken. Folding a delta twice would double its text.
    if (!meta || meta.seq <= this.#lastSeq) return;
    this.#lastSeq = meta.seq;
    this.#fold(method, params as never);
  }

  #fold(method: ChatNotificationName, { data }: { data: never }): void {
    if (method === "message") {
      const { id: messageId, parts = [] } = data as ChatNotificationParams<"message">["data"];
      const known = this.messages.find((message) => message.messageId === messageId);
      // A message that comes again gets the new parts but keeps its place in the list.
      if (known) known.parts = parts;
      else this.messages.push({ messageId, parts });
    } else if (method === "clearMessages") {
      const { fromMessageId } = data as ChatNotificationParams<"clearMessages">["data"];
      // Removes the named message and everything after it.
      this.messages.splice(this.messages.findIndex(({ messageId }) => messageId === fromMessageId));
    } else if (method === "part") {
      const { messageId, part } = data as ChatNotificationParams<"part">["data"];
      this.#put(messageId, part);
    } else if (method === "delta") {
      const { messageId, partId, kind, delta } = data as ChatNotificationParams<"delta">["data"];
      const parts = this.#growing(messageId);
      const index = parts.findIndex((part) => part.kind === kind && part.id === partId);
      const part = parts[index] as Extract<ChatPart, { kind: "text" }>;
      // The delta is appended to a copy that takes the old part's place, so a part object received
      // earlier is not altered.
      parts[index] = { ...part, text: part.text + delta };
    }
  }

  #put(messageId: string, part: ChatPart): void {
    const parts = this.#growing(messageId);
    // A part with the same kind and id is replaced where it stands; a part without an id is added
    // at the end.
    const index =
      "id" in part
        ? parts.findIndex((each) => each.kind === part.kind && "id" in each && each.id === part.id)
        : -1;
    if (index < 0) parts.push(part);
    else parts[index] = part;
    // Only a request that is still open goes on to be answered; its later, done version must not
    // trigger a second answer.
    if (part.kind !== "request" || part.done) return;
    const payload = [{ question: "?", answer: "Tea" }];
    const { conversationId } = this;
    // Not awaited, because this runs while a notification is being received and the answer arrives
    // through the same handler.
    void this.call("chat.continue", {
      conversationId,
      messageId,
      requestPart: part,
      payload: { type: "success", payload },
    });
  }

  /** Nothing may come after the end of a reply. */
  #growing(messageId: string): ChatPart[] {
    // The message must have been announced by a "message" event before its parts or deltas arrive.
    const { parts } = this.messages.find((message) => message.messageId === messageId)!;
    const last = parts.at(-1)?.kind;
    if (last === "complete" || last === "error") throw new Error("A reply went on after its end");
    return parts;
  }
}
