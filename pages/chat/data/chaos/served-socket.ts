import type { JsonRpcRequest } from "#/contracts/chat-socket";
import { FakeSocket } from "../transport/fake-socket";
import type { Faults } from "./faults";
import type { Random } from "./random";

interface SocketSurroundings {
  readonly random: Random;
  readonly faults: () => Faults;
  readonly answer: (request: JsonRpcRequest) => Promise<unknown>;
}

/** The client's end of one connection, with the service behind it. What one side sends arrives in order. */
export class ServedSocket extends FakeSocket {
  /** Nothing goes through any more, but nobody is told. */
  isFrozen = false;
  /** The conversations whose events go this way. */
  readonly followed = new Set<string>();

  readonly #surroundings: SocketSurroundings;
  #lastArrival = 0;
  /** An event that waits until the next one has overtaken it. */
  #overtaken: string | undefined;

  constructor(surroundings: SocketSurroundings) {
    super();
    this.#surroundings = surroundings;
    const { random, faults } = surroundings;
    this.#arrive(() => {
      if (random.chance(faults().refuse)) this.break();
      else this.open();
    });
  }

  /** From the client. */
  override send(text: string): void {
    const request = JSON.parse(text) as JsonRpcRequest;
    this.#arrive(async () => {
      const answer = await this.#surroundings.answer(request).then(
        (result) => ({ result }),
        (error: Error) => ({ error: { code: -32000, message: error.message } }),
      );
      this.tell(JSON.stringify({ jsonrpc: "2.0", id: request.id, ...answer }));
    });
  }

  /** To the client, in any case. */
  tell(text: string): void {
    this.#arrive(() => this.deliver(text));
  }

  /** An event, which may be lost, repeated or overtaken. */
  notify(text: string): void {
    const { random, faults } = this.#surroundings;
    const { lose, repeat, swap } = faults();
    if (random.chance(lose)) return;
    if (!this.#overtaken && random.chance(swap)) {
      this.#overtaken = text;
      return;
    }
    this.tell(text);
    if (random.chance(repeat)) this.tell(text);
    if (this.#overtaken) this.tell(this.#overtaken);
    this.#overtaken = undefined;
  }

  #arrive(then: () => void): void {
    const { random, faults } = this.#surroundings;
    const arrival = Date.now() + random.between(1, faults().latencyMs);
    this.#lastArrival = Math.max(this.#lastArrival, arrival);
    setTimeout(() => {
      if (this.readyState !== 3 && !this.isFrozen) then();
    }, this.#lastArrival - Date.now());
  }
}
