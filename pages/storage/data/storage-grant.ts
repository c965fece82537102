import { CachedLoader } from "#/base/cached-loader";
import type { StsToken } from "#/contracts/storage";
import { consoleRequest, ConsoleAPIError } from "#/pages/client/console-request";
import { backendEndpoints } from "#/pages/client/endpoints";

const freshMs = 300_000;

/** What lets this page use the storage. It is renewed by itself; whoever needs it asks each time. */
export class StorageGrant {
  readonly #loader: CachedLoader<"grant", StsToken>;

  constructor(request = requestStsToken) {
    this.#loader = new CachedLoader(request, { freshMs: () => freshMs });
  }

  get(): Promise<StsToken> {
    return this.#loader.get("grant");
  }

  /** The latest one, if there has been any. */
  peek(): StsToken | undefined {
    return this.#loader.peek("grant");
  }

  /** What it says is out of date, or the storage has refused it. */
  renew(): void {
    this.#loader.forget("grant");
    this.get().catch((error: unknown) => console.warn("[storage] no new grant", error));
  }
}

function requestStsToken(): Promise<StsToken> {
  return consoleRequest<StsToken>(
    `${backendEndpoints.consoleServerURL}/api/sts`,
    undefined,
    (message, status, explanation) =>
      new ConsoleAPIError(`Failed to get STS token: ${message}`, status, explanation),
  );
}
