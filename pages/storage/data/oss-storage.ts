import type OSS from "ali-oss";
import { splitPathSegments } from "#/base/posix-path";
import { ConnectionError } from "#/pages/client/connection-error";
import { fetchAnswer } from "#/pages/client/request";
import { RequestError } from "#/pages/client/request-error";
import { sendParts } from "#/pages/client/uploads/send-parts";
import { uploadPatience } from "#/pages/client/uploads/upload-request";
import type {
  LinkOptions,
  ObjectPage,
  ObjectQuery,
  ObjectStorage,
  UploadCheckpoint,
  UploadOptions,
} from "./object-storage";
import type { StorageGrant } from "./storage-grant";

/** Smaller files go in one request. */
const multipartThreshold = 10 * 1024 * 1024;
const smallestPart = 1024 * 1024;
/** The service takes no more for one file. */
const mostParts = 10_000;
const linkSeconds = 3600;

interface Access {
  readonly client: OSS;
  /** The key under which the service has the object of a path. */
  readonly keyOf: (path: string) => string;
  readonly pathOf: (key: string) => string;
}

/**
 * The user's objects in the storage service. The library signs and speaks the protocol; what is large goes by links that it
 * has signed, so that it can be stopped at any moment.
 */
export class OssStorage implements ObjectStorage {
  readonly #grant: StorageGrant;

  constructor(grant: StorageGrant) {
    this.#grant = grant;
  }

  get isFull(): boolean {
    return this.#grant.peek()?.quota?.status === "exceeded";
  }

  list({ prefix, isFlat, from, limit }: ObjectQuery): Promise<ObjectPage> {
    return this.#ask(async ({ client, keyOf, pathOf }) => {
      const page = await client.list(
        {
          prefix: keyOf(prefix),
          "max-keys": limit,
          ...(isFlat && { delimiter: "/" }),
          ...(from !== undefined && { marker: keyOf(from) }),
        },
        {},
      );
      return {
        objects: page.objects.map(({ name, size, lastModified }) => {
          return { path: pathOf(name), size, changedAt: new Date(lastModified) };
        }),
        folders: ((page.prefixes as string[] | null) ?? []).map(pathOf),
        next: page.isTruncated ? pathOf(page.nextMarker) : undefined,
      };
    });
  }

  async upload(path: string, file: Blob, { checkpoint, onProgress, signal }: UploadOptions): Promise<void> {
    if (file.size < multipartThreshold) return this.put(path, file, signal);
    try {
      await this.#uploadParts(path, file, { checkpoint, onProgress, signal });
    } catch (error) {
      // The service has ended the upload: at a loss of the connection, perhaps because it was complete.
      if (!(error instanceof RequestError && error.status === 404)) throw error;
      delete checkpoint.uploadId;
      checkpoint.sent.length = 0;
      const { objects } = await this.list({ prefix: path, limit: 1 });
      if (objects[0]?.path !== path || objects[0].size !== file.size) throw error;
    }
  }

  async #uploadParts(
    path: string,
    file: Blob,
    { checkpoint, onProgress, signal }: UploadOptions,
  ): Promise<void> {
    const uploadId = (checkpoint.uploadId ??= await this.#begin(path, file));
    // Whoever gave it up meanwhile didn't know of it.
    if (signal.aborted) await this.abandon(path, checkpoint);
    signal.throwIfAborted();
    const partSize = Math.max(smallestPart, Math.ceil(file.size / mostParts));
    const count = Math.ceil(file.size / partSize);
    const parts = await sendParts(
      file,
      {
        partSize,
        partNumbers: Array.from({ length: count }, (_, index) => index + 1),
        addresses: {
          get: async (partNumber) =>
            sign(await this.#access(), path, {
              method: "PUT",
              "Content-Type": "application/octet-stream",
              subResource: { partNumber: String(partNumber), uploadId },
            }),
        },
        sent: checkpoint.sent,
      },
      uploadPatience(signal),
      onProgress,
    );
    // The storage wants the tags as it has written them, in quotation marks.
    const sent = parts.map(({ partNumber, etag }) => ({ number: partNumber, etag: `"${etag}"` }));
    await this.#ask(({ client, keyOf }) => client.completeMultipartUpload(keyOf(path), uploadId, sent));
  }

  async abandon(path: string, { uploadId }: UploadCheckpoint): Promise<void> {
    if (uploadId === undefined) await this.delete([path]);
    else await this.#ask(({ client, keyOf }) => client.abortMultipartUpload(keyOf(path), uploadId));
  }

  async put(path: string, content: Blob, signal?: AbortSignal): Promise<void> {
    const type = content.type || "application/octet-stream";
    await this.#ask((access) =>
      fetchAnswer(sign(access, path, { method: "PUT", "Content-Type": type }), {
        method: "PUT",
        headers: { "Content-Type": type },
        credentials: "omit",
        body: content,
        send: fetch,
        toError: ({ status, text }) =>
          new RequestError(`Upload failed with status ${status}`, status, /<Code>(\w+)/.exec(text)?.[1]),
        ...(signal && { signal }),
      }),
    );
  }

  async copy(from: string, to: string): Promise<void> {
    await this.#ask(({ client, keyOf }) => client.copy(keyOf(to), keyOf(from)));
  }

  async delete(paths: readonly string[]): Promise<readonly string[]> {
    const kept = await this.#ask(async ({ client, keyOf }) => {
      const { deleted = [] } = await client.deleteMulti(paths.map(keyOf), { quiet: false });
      // The library's types tell of names, but the answer is records.
      const gone = new Set((deleted as unknown as { readonly Key: string }[]).map(({ Key }) => Key));
      return paths.filter((path) => !gone.has(keyOf(path)));
    });
    // Only a new grant tells that there is room again.
    if (this.isFull) this.#grant.renew();
    return kept;
  }

  async link(path: string, { seconds, saveAs }: LinkOptions): Promise<string> {
    const { client, keyOf } = await this.#access();
    const disposition = saveAs && `attachment; filename*=UTF-8''${encodeURIComponent(saveAs)}`;
    return client.signatureUrl(keyOf(path), {
      expires: seconds,
      ...(disposition && { response: { "content-disposition": disposition } }),
    });
  }

  async previewLink(path: string, seconds: number, process?: string): Promise<string> {
    const { client, keyOf } = await this.#access("cname");
    const queries = process === undefined ? {} : { "x-oss-process": process };
    return client.signatureUrlV4("GET", seconds, { queries }, keyOf(path));
  }

  #begin(path: string, file: Blob): Promise<string> {
    return this.#ask(async ({ client, keyOf }) => {
      const { uploadId } = await client.initMultipartUpload(keyOf(path), {
        mime: file.type || "application/octet-stream",
      });
      return uploadId;
    });
  }

  /** What opens in a window of its own has the bucket's own domain: elsewhere the storage only lets one save it. */
  async #access(address: "endpoint" | "cname" = "endpoint"): Promise<Access> {
    const { credentials, storage } = await this.#grant.get();
    const { default: Client } = await import("ali-oss");
    const domain = address === "cname" ? storage.cname : undefined;
    const client = new Client({
      region: storage.region,
      bucket: storage.bucket,
      endpoint: domain ?? storage.endpoint,
      cname: domain !== undefined,
      secure: true,
      accessKeyId: credentials.accessKeyId,
      accessKeySecret: credentials.secretAccessKey,
      stsToken: credentials.sessionToken,
      refreshSTSTokenInterval: Infinity, // each client lives for one request
    });
    const root = splitPathSegments(storage.prefix)
      .map((segment) => `${segment}/`)
      .join("");
    return {
      client,
      keyOf: (path) => root + path.slice(1),
      pathOf: (key) => `/${key.slice(root.length)}`,
    };
  }

  /** The storage may refuse a grant before its time, as after a long sleep: then a new one is worth a try. */
  async #ask<T>(work: (access: Access) => Promise<T>, isSecondTry = false): Promise<T> {
    try {
      return await work(await this.#access());
    } catch (error) {
      const failure = toFailure(error);
      if (isSecondTry || !(failure instanceof RequestError) || !outOfDate.has(failure.code)) throw failure;
      this.#grant.renew();
      return this.#ask(work, true);
    }
  }
}

const outOfDate = new Set<string | undefined>([
  "InvalidAccessKeyId",
  "InvalidSecurityToken",
  "SecurityTokenExpired",
]);

function sign({ client, keyOf }: Access, path: string, options: OSS.SignatureUrlOptions): string {
  return client.signatureUrl(keyOf(path), { expires: linkSeconds, ...options });
}

/** The library's errors carry the status of the answer, or a negative one when there was none. */
function toFailure(error: unknown): unknown {
  if (!(error instanceof Error) || error instanceof RequestError || !("status" in error)) return error;
  const { message, status } = error;
  if (typeof status !== "number" || status < 100) return new ConnectionError(message, { cause: error });
  return new RequestError(message, status, "code" in error ? String(error.code) : undefined);
}
