import { CachedLoader } from "#/base/cached-loader";
import type { StsToken } from "#/contracts/storage";
import { consoleRequest, ConsoleAPIError } from "#/pages/client/console-request";
import { backendEndpointTables } from "#/pages/client/endpoints";
import { unread } from "#/pages/client/records/unread";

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

async function requestStsToken(): Promise<StsToken> {
  const refusal = (message: string, status?: number, explanation?: string) =>
    new ConsoleAPIError(`Failed to get STS token: ${message}`, status ?? 200, explanation);
  const url = `${backendEndpointTables.PROD.consoleServerURL}/api/sts`;
  const token = await consoleRequest(
    url,
    unread<StsToken | { readonly message?: string }>,
    { onlyReads: true },
    refusal,
  );
  if (!("credentials" in token)) throw refusal(token.message ?? "it holds no credentials");
  return token;
}
