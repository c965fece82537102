import { CachedLoader } from "#/base/cached-loader";
import { needed, type Read, recordReader, textOf } from "#/base/read-fields";
import { consoleRequest, ConsoleAPIError } from "#/pages/client/console-request";
import { backendEndpointTables } from "#/pages/client/endpoints";

/** Lets a user's pages use the object storage for a while, below a prefix of their own. */
export type StsToken = Read<typeof readStsToken>;
const readStsToken = recordReader({
  credentials: needed(
    recordReader({
      accessKeyId: needed(textOf),
      secretAccessKey: needed(textOf),
      sessionToken: needed(textOf),
    }),
  ),
  storage: needed(
    recordReader({
      endpoint: needed(textOf),
      /** The domain that serves the bucket itself: files open there. */
      cname: textOf,
      region: needed(textOf),
      bucket: needed(textOf),
      prefix: needed(textOf),
    }),
  ),
  /** "exceeded" where no room is left; anything else allows uploads. */
  quota: recordReader({ status: textOf }),
});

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

  /** What it says is out of date, or the storage has refused it. Of several who have used it, the first renews it. */
  renew(used = this.peek()): void {
    if (used !== this.peek()) return;
    this.#loader.forget("grant");
    this.get().catch((error: unknown) => console.warn("[storage] no new grant", error));
  }
}

function requestStsToken(): Promise<StsToken> {
  const url = `${backendEndpointTables.PROD.consoleServerURL}/api/sts`;
  return consoleRequest(
    url,
    readStsToken,
    { onlyReads: true },
    (message, status, explanation) =>
      new ConsoleAPIError(`Failed to get STS token: ${message}`, status, explanation),
  );
}
