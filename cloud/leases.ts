import { PassThrough } from "node:stream";
import type { Dispose } from "#/base/lifetime";
import type { CloudResponse } from "./service";

/** The programs that need the cloud. It ends with the last of them. */
export class Leases {
  readonly #identity: string;
  readonly #onLastEnd: () => void;
  #count = 0;

  /** The identity tells clouds of other checkouts and builds apart. */
  constructor(identity: string, onLastEnd: () => void) {
    this.#identity = identity;
    this.#onLastEnd = onLastEnd;
  }

  take(): Dispose {
    this.#count++;
    return () => {
      if (--this.#count === 0) this.#onLastEnd();
    };
  }

  /** An answer that stays open is a lease. */
  answer(): CloudResponse {
    const body = new PassThrough();
    body.write("The cloud stays while this answer is open.\n");
    body.once("close", this.take());
    return { headers: { "X-Cloud-Identity": this.#identity }, body };
  }
}
