/*
 * Runs the cloud's bucket service inside the test process, over a folder on disk, with plain
 * objects for requests and answers. The constructor builds just as much of a cloud context as the
 * bucket and its grants need, with collections in memory. A caller first gets a token from the
 * grants, signs its requests with it and passes them on to be answered. Requests go through one
 * queue, so their order of arrival decides the outcome.
 */
import { Readable } from "node:stream";
import { buffer } from "node:stream/consumers";
import { createTurns } from "#/base/in-turn";
import { Bucket } from "#/cloud/files/bucket";
import { createBucketService } from "#/cloud/files/bucket-service";
import { StorageGrants } from "#/cloud/files/storage-grants";
import type { CloudContext, CloudRequest, CloudService } from "#/cloud/service";
import type { DeploymentSettings } from "#/contracts/deployment";
import type { StsToken } from "#/contracts/storage";

export interface StoreRequest {
  readonly method: string;
  readonly url: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly body: Buffer;
}

export interface StoreAnswer {
  readonly status: number;
  readonly headers: Record<string, string>;
  readonly body: Buffer;
}

/** The object storage of the local cloud, without a network in between. */
export class StorageService {
  readonly bucket: Bucket;
  readonly #grants: StorageGrants;
  readonly #service: CloudService;
  /**
   * Does nothing until something built on the context registers a fault; a later registration
   * replaces an earlier one.
   */
  #set: (input: object) => unknown = () => {};
  /** One after the other, so that the disk decides nothing. */
  readonly #inTurn = createTurns();

  constructor(folder: string) {
    const collections = new Map<string, Map<string, unknown>>();
    // The clock looks up Date.now at each call, so it follows a Date that a test has replaced. The
    // cast hides that the other members of a context are absent.
    const context = {
      state: {
        // The same name gives the same map each time, so whoever asks for a collection again finds
        // the earlier entries.
        collection: (name: string) => {
          const found = collections.get(name) ?? new Map<string, unknown>();
          collections.set(name, found);
          return found;
        },
      },
      clock: { now: () => Date.now() },
      control: {
        fault: (_: string, schema: { parse(input: object): never }, apply: (input: never) => unknown) =>
          (this.#set = (input) => apply(schema.parse(input))),
      },
      settings: { endpoints: { PROD: { cloudStoragePublicDomain: "http://127.0.0.1:1" } } },
    } as unknown as CloudContext & { readonly settings: DeploymentSettings };
    this.bucket = new Bucket(context, folder);
    this.#grants = new StorageGrants(context, this.bucket);
    const nobody = { name: "nobody", handle: () => Promise.reject(new Error("Nobody is there")) };
    this.#service = createBucketService(this.bucket, this.#grants, nobody);
  }

  /** Sets what `/faults/user-files` takes. */
  set(input: object): void {
    void this.#set(input);
  }

  async grant(): Promise<StsToken> {
    // Calls the route's handler directly, without a sign-in. The uid is the one that StorageWorld
    // gives to its upload managers and moves.
    const answer = await this.#grants.routes()["GET /api/sts"]!({ user: { uid: "alex" } } as CloudRequest);
    return (answer.json as { readonly data: StsToken }).data;
  }

  answer({ method, url, headers, body }: StoreRequest): Promise<StoreAnswer> {
    const { pathname: path, searchParams: query, host } = new URL(url);
    // Names become lower case, as Node's own server delivers them. They are spread after the host
    // from the URL, so a host header of the request wins.
    const own = Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]);
    return this.#inTurn(async () => {
      const answer = await this.#service.handle({
        method,
        path,
        query,
        headers: { host, ...Object.fromEntries(own) },
        user: undefined,
        bytes: async () => body,
        json: async () => undefined,
      });
      // A stream is read to its end within the turn, so the next request can't change a file that
      // is still being read. A missing body becomes an empty buffer.
      const content = answer.body ?? "";
      return {
        status: answer.status ?? 200,
        headers: (answer.headers ?? {}) as Record<string, string>,
        body: content instanceof Readable ? await buffer(content) : Buffer.from(content),
      };
    });
  }
}
