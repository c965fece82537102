/*
 * Puts windows with the real storage classes on one simulated machine and leads their traffic to a
 * StorageService in the same process. The library's requests and the page's fetch are both
 * replaced, and both end in one method that adds delays, broken connections, failures and lost
 * answers. The key that signed a request tells which window sent it, so a killed window gets no
 * more answers. Chance comes from one seeded source, and time moves only through pass, which
 * expects the test to have put fake timers in place.
 */
import { createRequire } from "node:module";
import OSS from "ali-oss";
import { vi } from "vitest";
import { seededRandom } from "#/base/seeded-random";
import { sleep } from "#/base/sleep";
import { ConnectionError } from "#/pages/client/connection-error";
import { CloudStorageStore } from "#/pages/storage/data/cloud-storage-store";
import { EntryMoves } from "#/pages/storage/data/entry-moves";
import { OssStorage } from "#/pages/storage/data/oss-storage";
import { StorageGrant } from "#/pages/storage/data/storage-grant";
import { UploadManager } from "#/pages/storage/data/upload-manager";
import { StorageMachine } from "./storage-machine";
import { type StorageService, type StoreRequest } from "./storage-service";

/**
 * Resolves from the library's own place, so that the spy sits on the very copy of urllib that the
 * library calls.
 */
const requireByLibrary = createRequire(createRequire(import.meta.url).resolve("ali-oss"));
/** With this the library sends its requests. */
const urllib = requireByLibrary("urllib") as {
  request(url: string, options: LibraryRequest): Promise<object>;
};

/** Outside a browser the library doesn't tell the storage's time. */
const library = OSS.prototype as unknown as {
  requestError: (this: OSS, answer: { readonly data?: Buffer }) => Promise<{ serverTime?: string }>;
};

interface LibraryRequest {
  readonly method: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly content?: string;
}

/** Files from so many bytes on go in parts. */
const sizes = { inParts: 60, smallestPart: 20 };

/**
 * The latency is an upper bound in milliseconds. The other three are chances from 0 to 1, each
 * compared with a fresh random number.
 */
interface Faults {
  readonly latencyMs: number;
  /** How often the connection breaks, before the work is done or after, and how often the service fails. */
  readonly cut: number;
  readonly loseAnswer: number;
  readonly fail: number;
}

export const calm: Faults = { latencyMs: 0, cut: 0, loseAnswer: 0, fail: 0 };

/** One window with the user's files. */
export interface StorageWindow {
  readonly id: string;
  readonly uploadManager: UploadManager;
  readonly moves: EntryMoves;
  readonly store: CloudStorageStore;
  /**
   * Requests look at this both before they set out and when their answer is back.
   */
  isOpen: boolean;
}

/** Windows of one machine over an object storage that has a bad day. */
export class StorageWorld {
  readonly machine = new StorageMachine();
  readonly windows: StorageWindow[] = [];
  faults = calm;

  readonly #service: StorageService;
  readonly #random: () => number;
  /** Whose requests are signed with a key. */
  readonly #keys = new Map<string, StorageWindow>();
  /**
   * Counts the real work under way, such as reading a body or the service's disk access. Requests
   * that sleep on the fake clock don't count, or pass would wait for them without moving the clock
   * that wakes them.
   */
  #working = 0;
  #lastWindow = 0;

  constructor(service: StorageService, seed: number) {
    this.#service = service;
    this.#random = seededRandom(seed);
    vi.spyOn(urllib, "request").mockImplementation((url, { method, headers, content = "" }) =>
      this.#answerLibrary({ method, url, headers, body: Buffer.from(content) }),
    );
    // Taken before the spy goes in, since the replacement calls it and would otherwise call
    // itself.
    const { requestError } = library;
    vi.spyOn(library, "requestError").mockImplementation(async function (this: OSS, answer) {
      const error = await requestError.call(this, answer);
      return Object.assign(error, { serverTime: /<ServerTime>([^<]*)/.exec(String(answer.data))?.[1] });
    });
    vi.stubGlobal("fetch", (url: string, request: RequestInit) => this.#answerPage(url, request));
  }

  random(): number {
    return this.#random();
  }

  openWindow(): StorageWindow {
    const id = `window ${++this.#lastWindow}`;
    const machine = this.machine.open(id);
    const storage = new OssStorage(
      new StorageGrant(async () => {
        await this.#travel();
        const grant = await this.#service.grant();
        // Must be noted before the window gets the grant, because a request with an unknown key is
        // never answered. The window is declared further down, but this runs only after an await,
        // when it has its value.
        this.#keys.set(grant.credentials.accessKeyId, window);
        return grant;
      }),
      sizes,
    );
    const uploadManager = new UploadManager(storage, "alex", machine);
    const moves = new EntryMoves(storage, "alex", machine);
    const window: StorageWindow = {
      id,
      isOpen: true,
      uploadManager,
      moves,
      store: new CloudStorageStore({ storage, uploadManager, moves }),
    };
    this.windows.push(window);
    return window;
  }

  /** The page ends at once: what it has sent may still arrive, and it hears of nothing any more. */
  killWindow(window: StorageWindow): void {
    // Closed and cut off from the disk before anything is disposed of, so that requests or writes
    // which the disposal starts lead nowhere. Call this once for a window: the splice relies on
    // finding it in the list.
    window.isOpen = false;
    this.machine.close(window.id);
    this.windows.splice(this.windows.indexOf(window), 1);
    window.store.dispose();
    window.uploadManager.dispose();
    window.moves.dispose();
  }

  /** Lets time go by, and the disk do its work in none. */
  async pass(ms: number): Promise<void> {
    // At most 50 steps, none shorter than 10 ms: 5000 ms go in 50 steps of 100, and 100 ms in 10
    // steps of 10. The last step may overshoot, so 25 ms become 30.
    const step = Math.max(10, ms / 50);
    for (let passed = 0; passed < ms; passed += step) {
      await this.#settle();
      await vi.advanceTimersByTimeAsync(step);
    }
    await this.#settle();
  }

  async #settle(): Promise<void> {
    // Ends after three idle turns of the event loop. A busy turn sets the count back, and after it
    // two idle turns are enough, as the loop's own increment makes it 1.
    for (let quiet = 0; quiet < 3; quiet++) {
      await new Promise((resolve) => immediately(resolve));
      if (this.#working > 0) quiet = 0;
    }
  }

  async #travel(): Promise<void> {
    // With a latency of 200 and a random number of 0.3 this sleeps 60 ms on the test's clock.
    if (this.faults.latencyMs > 0) await sleep(Math.ceil(this.#random() * this.faults.latencyMs));
    if (this.#random() < this.faults.cut) throw new ConnectionError("The connection broke");
  }

  async #answer(request: StoreRequest) {
    const window = this.#keys.get(keyOf(request));
    const never = new Promise<never>(() => {});
    if (!window?.isOpen) return never;
    await this.#travel();
    // Fails before the service sees the request, so nothing in the storage has changed.
    if (this.#random() < this.faults.fail) {
      return { status: 500, headers: {}, body: Buffer.from("<Error><Code>InternalError</Code></Error>") };
    }
    this.#working++;
    const answer = await this.#service.answer(request).finally(() => this.#working--);
    // Here the service has done its work, so the sender sees a broken connection although its
    // change is stored. A retry meets the result of the first attempt.
    if (this.#random() < this.faults.loseAnswer) throw new ConnectionError("The answer was lost");
    // The window may have been killed on the way; its request has taken effect, but nobody hears
    // of it.
    return window.isOpen ? answer : never;
  }

  async #answerLibrary(request: StoreRequest): Promise<object> {
    try {
      const { status, headers, body } = await this.#answer(request);
      return { status, headers, data: body, res: { status, headers } };
    } catch (error) {
      // Gives a failed connection the name and status that urllib uses for one, so the library
      // handles it as its own.
      throw Object.assign(new Error(String(error)), { name: "RequestError", status: -1 });
    }
  }

  async #answerPage(url: string, { method = "GET", headers, body, signal }: RequestInit): Promise<Response> {
    signal?.throwIfAborted();
    this.#working++;
    // Response turns whatever kind of body fetch accepts into bytes. This takes real time, so it
    // counts as work.
    const bytes = await new Response(body ?? null).arrayBuffer().finally(() => this.#working--);
    const request = {
      method,
      url,
      headers: (headers ?? {}) as Record<string, string>,
      body: Buffer.from(bytes),
    };
    // Without a signal this never settles and the race depends on the answer alone. An abort ends
    // only the waiting: a request already on its way may still change the storage.
    const aborted = new Promise<never>((_, reject) =>
      signal?.addEventListener("abort", () => reject(signal.reason as Error), { once: true }),
    );
    try {
      const answer = await Promise.race([this.#answer(request), aborted]);
      // An empty body is passed as null, because Response refuses any body with a status such as
      // 204.
      return new Response(answer.body.length > 0 ? new Uint8Array(answer.body) : null, answer);
    } catch (error) {
      // A browser's fetch reports a broken connection as a TypeError. The reason of an abort goes
      // through unchanged.
      throw error instanceof ConnectionError ? new TypeError("Failed to fetch") : error;
    }
  }
}

/** Taken before a test stops the time. */
const immediately = setImmediate;

/**
 * A signed address carries the key in its query, other requests in the header: "OSS abc:xyz" gives
 * "abc". The header is looked up under its lower-case name.
 */
function keyOf({ url, headers }: StoreRequest): string {
  const query = new URL(url).searchParams;
  return query.get("OSSAccessKeyId") ?? /^OSS ([^:]+):/.exec(headers["authorization"] ?? "")?.[1] ?? "";
}
