import { type ChildProcess, spawn } from "node:child_process";
import type { Readable, Writable } from "node:stream";
import { EventEmitter } from "#/base/event-emitter";

/** The protocol's records; its reference describes each. */
// oxlint-disable-next-line typescript/no-explicit-any
export type Params = Record<string, any>;

interface Call {
  readonly method: string;
  resolve(result: Params): void;
  reject(error: Error): void;
}

/** What is said about one page, or about the browser itself. Its last event is "closed". */
export class DevToolsSession extends EventEmitter<Record<string, Params>> {
  constructor(
    readonly devtools: DevTools,
    readonly id?: string,
  ) {
    super();
  }

  send(method: string, params: Params = {}): Promise<Params> {
    return this.devtools.call(method, params, this.id);
  }

  /** Has the browser tell of the page's requests. By itself it would also keep a copy of each answer, for the page's life. */
  async followRequests(): Promise<void> {
    await this.send("Network.enable", { maxTotalBufferSize: 0, maxResourceBufferSize: 0 });
  }

  /** Waits for the next event of a name. */
  next(method: string): Promise<Params> {
    return new Promise((resolve, reject) => {
      this.once(method, resolve);
      this.once("closed", () => reject(new Error(`The page closed before ${method}`)));
    });
  }
}

/** A browser and its DevTools protocol over a pipe (file descriptors 3 and 4): no open port, and it ends with us. */
export class DevTools {
  readonly process: ChildProcess;
  readonly browser = new DevToolsSession(this);
  readonly closed: Promise<void>;
  readonly #sessions = new Map<string | undefined, DevToolsSession>([[undefined, this.browser]]);
  readonly #calls = new Map<number, Call>();
  #lastId = 0;
  #partial: Buffer[] = [];

  constructor(program: string, args: readonly string[]) {
    this.process = spawn(program, ["--remote-debugging-pipe", ...args], {
      stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"],
    });
    this.closed = new Promise((resolve) => {
      this.process.once("error", (error) => this.#end(error, resolve));
      this.process.once("exit", () => this.#end(new Error("The browser has closed"), resolve));
    });
    (this.process.stdio[4] as Readable).on("data", (chunk: Buffer) => this.#receive(chunk));
    (this.process.stdio[3] as Writable).on("error", () => {}); // `closed` tells
  }

  async attach(targetId: string): Promise<DevToolsSession> {
    const { sessionId } = await this.browser.send("Target.attachToTarget", { targetId, flatten: true });
    return this.session(sessionId as string);
  }

  /** One that has begun, by whoever asked for it. */
  session(id: string): DevToolsSession {
    const session = this.#sessions.get(id) ?? new DevToolsSession(this, id);
    this.#sessions.set(id, session);
    return session;
  }

  call(method: string, params: Params, sessionId?: string): Promise<Params> {
    if (!this.#sessions.has(sessionId)) return Promise.reject(new Error(`${method}: the page has closed`));
    const id = ++this.#lastId;
    return new Promise((resolve, reject) => {
      this.#calls.set(id, { method, resolve, reject });
      (this.process.stdio[3] as Writable).write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
    });
  }

  #end(reason: Error, closed: () => void): void {
    for (const call of this.#calls.values()) call.reject(reason);
    this.#calls.clear();
    for (const id of [...this.#sessions.keys()]) this.#close(id);
    closed();
  }

  #close(sessionId: string | undefined): void {
    const session = this.#sessions.get(sessionId);
    this.#sessions.delete(sessionId);
    session?.emit("closed", {});
    session?.dispose();
  }

  #receive(chunk: Buffer): void {
    let rest = chunk;
    for (let end; (end = rest.indexOf(0)) >= 0; rest = rest.subarray(end + 1)) {
      const text = Buffer.concat([...this.#partial, rest.subarray(0, end)]).toString();
      this.#partial = [];
      this.#dispatch(JSON.parse(text) as Params);
    }
    if (rest.length > 0) this.#partial.push(rest);
  }

  #dispatch({ id, error, result, method, params, sessionId }: Params): void {
    if (id === undefined) {
      this.#sessions.get(sessionId)?.emit(method, params);
      if (method === "Target.detachedFromTarget") this.#close(params.sessionId as string);
      return;
    }
    const call = this.#calls.get(id);
    this.#calls.delete(id);
    if (error) call?.reject(new Error(`${call.method}: ${error.message}`));
    else call?.resolve(result);
  }
}
