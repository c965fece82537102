import type { JsonRpcRequest } from "#/contracts/chat-socket";
import { FakeSocket } from "./fake-socket";
import type { Socket } from "./reconnecting-socket";

/** Answers a request: with a result, with an error that it throws, or never, when it answers nothing at all. */
type Answer = (params: unknown) => unknown;

/** The chat service for tests of the socket. Each method is answered at once, unless the test says otherwise. */
export class TestSockets {
  /** All that were ever opened. The last one is the current one. */
  readonly opened: TestSocket[] = [];
  readonly asked: JsonRpcRequest[] = [];
  readonly answers = new Map<string, Answer>([["ping", () => null]]);
  refusesConnections = false;

  readonly open = (url: string): Socket => {
    const socket = new TestSocket(url, this);
    this.opened.push(socket);
    return socket;
  };

  get current(): TestSocket {
    return this.opened.at(-1)!;
  }
}

class TestSocket extends FakeSocket {
  readonly url: string;
  readonly #service: TestSockets;

  constructor(url: string, service: TestSockets) {
    super();
    this.url = url;
    this.#service = service;
    setTimeout(() => {
      if (service.refusesConnections) this.break();
      else this.open();
    });
  }

  override send(text: string): void {
    const request = JSON.parse(text) as JsonRpcRequest;
    this.#service.asked.push(request);
    const answer = this.#service.answers.get(request.method);
    if (!answer) return;
    const { id } = request;
    try {
      const result = answer(request.params);
      if (result !== undefined) setTimeout(() => this.tell({ id, result }));
    } catch (error) {
      setTimeout(() => this.tell({ id, error: { code: -32000, message: (error as Error).message } }));
    }
  }

  /** Sends a frame to the client. */
  tell(frame: object): void {
    this.deliver(JSON.stringify({ jsonrpc: "2.0", ...frame }));
  }
}
