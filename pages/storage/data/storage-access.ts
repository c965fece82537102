import type OSS from "ali-oss";
import { splitPathSegments } from "#/base/posix-path";
import { singleFlight } from "#/base/single-flight";
import { ConnectionError } from "#/pages/client/connection-error";
import { signPreviewLink } from "./sign-preview-link";
import type { StorageGrant, StsToken } from "./storage-grant";
import { StorageRefusal, timeOf } from "./storage-refusal";

export interface Access {
  readonly client: OSS;
  readonly bucket: string;
  /** The key under which the service has the object of a path. */
  readonly keyOf: (path: string) => string;
  readonly pathOf: (key: string) => string;
  /** A link that works for some seconds. */
  readonly sign: (path: string, seconds: number, options?: OSS.SignatureUrlOptions) => string;
}

const tries = 3;

/** Reaches the storage service in the user's name. The library signs and speaks the protocol. */
export class StorageAccess {
  readonly #grant: StorageGrant;
  /** How far the storage's clock is ahead of this machine's, which may be wrong by hours. */
  #aheadMs = 0;

  constructor(grant: StorageGrant) {
    this.#grant = grant;
  }

  /**
   * The storage may refuse keys before their time, as after a long sleep, and whoever has another time than its own: then it is
   * asked anew with what has changed.
   */
  async ask<T>(work: (access: Access) => Promise<T>): Promise<T> {
    for (let attempt = 1; ; attempt++) {
      const grant = await this.#grant.get();
      const access = await this.#open(grant, grant.storage.endpoint);
      const clock = clockOf(access.client);
      const { amendTimeSkewed } = clock;
      try {
        return await work(access);
      } catch (error) {
        const failure = toFailure(error);
        if (attempt === tries || !this.#mend(failure, grant)) throw failure;
      } finally {
        if (clock.amendTimeSkewed !== amendTimeSkewed) this.#aheadMs = clock.amendTimeSkewed;
      }
    }
  }

  /** Whoever opens a link can't mend it, so a small request proves the keys before one is made. */
  async link(path: string, seconds: number, options?: OSS.SignatureUrlOptions): Promise<string> {
    await this.#prove();
    const grant = await this.#grant.get();
    return (await this.#open(grant, grant.storage.endpoint)).sign(path, seconds, options);
  }

  /** What opens in a window of its own has the bucket's own domain: elsewhere the storage only lets one save it. */
  async previewLink(path: string, seconds: number, process?: string): Promise<string> {
    await this.#prove();
    const grant = await this.#grant.get();
    const { cname, endpoint } = grant.storage;
    const { sign, keyOf } = await this.#open(grant, cname ?? endpoint, cname !== undefined);
    const parameters = { ...(process !== undefined && { "x-oss-process": process }) };
    const at = new Date(Date.now() + this.#aheadMs);
    return signPreviewLink(new URL(sign(path, seconds)), keyOf(path), grant, { at, seconds, parameters });
  }

  readonly #prove = singleFlight(() =>
    this.ask(({ client, keyOf }) => client.list({ prefix: keyOf("/"), "max-keys": 1 }, {})),
  );

  /** Tells whether the same request may work now. */
  #mend(failure: unknown, used: StsToken): boolean {
    if (!(failure instanceof StorageRefusal)) return false;
    if (failure.serverTime !== undefined) {
      this.#aheadMs = failure.serverTime - Date.now();
      return true;
    }
    if (failure.isForOldKeys) this.#grant.renew(used);
    return failure.isForOldKeys;
  }

  async #open({ credentials, storage }: StsToken, endpoint: string, cname = false): Promise<Access> {
    const { default: Client } = await import("ali-oss");
    const client = new Client({
      region: storage.region,
      bucket: storage.bucket,
      endpoint,
      cname,
      secure: true,
      accessKeyId: credentials.accessKeyId,
      accessKeySecret: credentials.secretAccessKey,
      stsToken: credentials.sessionToken,
      refreshSTSTokenInterval: Infinity, // each client lives for one request
    });
    clockOf(client).amendTimeSkewed = this.#aheadMs;
    const root = splitPathSegments(storage.prefix)
      .map((segment) => `${segment}/`)
      .join("");
    const keyOf = (path: string) => root + path.slice(1);
    return {
      client,
      bucket: storage.bucket,
      keyOf,
      pathOf: (key) => `/${key.slice(root.length)}`,
      // Here the library goes by this machine's clock.
      sign: (path, seconds, options) =>
        client.signatureUrl(keyOf(path), { ...options, expires: seconds + Math.ceil(this.#aheadMs / 1000) }),
    };
  }
}

/** The library corrects its time in the midst of a request, but for that client only. Its types don't tell. */
function clockOf(client: OSS): { amendTimeSkewed: number } {
  return (client as unknown as { readonly options: { amendTimeSkewed: number } }).options;
}

/** The library's errors carry the status of the answer, or a negative one when there was none. */
function toFailure(error: unknown): unknown {
  if (!(error instanceof Error) || error instanceof StorageRefusal || !("status" in error)) return error;
  const { message, status } = error;
  if (typeof status !== "number" || status < 100) return new ConnectionError(message, { cause: error });
  const { code, serverTime } = error as { readonly code?: string; readonly serverTime?: string };
  return new StorageRefusal(message, status, code, timeOf(serverTime));
}
