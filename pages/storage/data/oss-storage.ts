/*
 * Turns paths into requests to the storage service, all through `StorageAccess.ask`, which may run
 * the same work again after new keys or a corrected clock. Listing, deleting and the start and end
 * of an upload in parts use the library's client; contents and copies go as PUT requests to signed
 * links. Writes pass through `#store`, which translates the refusal of a taken path, except for
 * single parts. An upload in parts keeps its progress in the caller's checkpoint, so a later try
 * with the same one continues it.
 */
import type OSS from "ali-oss";
import { fetchSuccess, mayPass, type RequestOptions } from "#/pages/client/request";
import { sendParts } from "#/pages/client/uploads/send-parts";
import { uploadPatience } from "#/pages/client/uploads/upload-request";
import { EntryNameError } from "./entry-name";
import { nameOf } from "./file-entry";
import type {
  LinkOptions,
  ObjectPage,
  ObjectQuery,
  ObjectStorage,
  UploadCheckpoint,
  UploadOptions,
  WriteOptions,
} from "./object-storage";
import { type Access, StorageAccess } from "./storage-access";
import type { StorageGrant } from "./storage-grant";
import { StorageRefusal } from "./storage-refusal";

const usualSizes = {
  /** Smaller files go in one request. */
  inParts: 10 * 1024 * 1024,
  smallestPart: 1024 * 1024,
};
/** The service takes no more for one file. */
const mostParts = 10_000;
const requestSeconds = 3600;

/**
 * The service then refuses to write over an object, and `#store` makes an `EntryNameError` of
 * that. The check happens there, so two windows can't both win.
 */
const newOnly = { "x-oss-forbid-overwrite": "true" };

interface SentObject extends Pick<RequestOptions, "body" | "signal" | "send" | "onlyReads" | "tries"> {
  readonly headers: Readonly<Record<string, string>>;
  /**
   * Goes into the query of the signed link and not into the headers, such as the number of a part.
   */
  readonly subResource?: Readonly<Record<string, string>>;
}

/** The user's objects in the storage service. What is large goes by links, so that it can be stopped at any moment. */
export class OssStorage implements ObjectStorage {
  readonly #grant: StorageGrant;
  readonly #access: StorageAccess;
  readonly #sizes: typeof usualSizes;

  constructor(grant: StorageGrant, sizes = usualSizes) {
    this.#grant = grant;
    this.#sizes = sizes;
    this.#access = new StorageAccess(grant);
  }

  get isFull(): boolean {
    // False as long as there is no grant at hand or it tells of no quota.
    return this.#grant.peek()?.quota?.status === "exceeded";
  }

  list({ prefix, isFlat, from, limit }: ObjectQuery): Promise<ObjectPage> {
    return this.#access.ask(async ({ client, keyOf, pathOf }) => {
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
        objects: page.objects.map(({ name, size, lastModified, etag }) => {
          return { path: pathOf(name), size, changedAt: new Date(lastModified), tag: etag };
        }),
        folders: ((page.prefixes as string[] | null) ?? []).map(pathOf),
        next: page.isTruncated ? pathOf(page.nextMarker) : undefined,
      };
    });
  }

  async upload(path: string, file: Blob, options: UploadOptions): Promise<void> {
    const { checkpoint, signal } = options;
    // A file of exactly 10 MiB isn't small by the usual sizes and goes in parts.
    const isSmall = file.size < this.#sizes.inParts;
    try {
      if (isSmall) await this.put(path, file, { isNew: true, signal });
      else await this.#uploadParts(path, file, options);
    } catch (error) {
      // It may be there already: of an earlier try only the answer was lost.
      if (isSmall && error instanceof EntryNameError && (await this.#holds(path, file))) return;
      // The service answers 404 for an upload it no longer knows, either because it was completed
      // and the answer was lost, or because it was removed. An object of the same size at the path
      // counts as completed.
      if (!(error instanceof StorageRefusal && error.status === 404)) throw error;
      if ((await this.#sizeOf(path)) === file.size) return;
      // The old parts are of no use without their upload. The list is emptied in place because the
      // caller holds the same checkpoint, and its next try then begins anew.
      delete checkpoint.uploadId;
      checkpoint.sent.length = 0;
      throw error;
    }
  }

  async takeBack(path: string, file: Blob, { uploadId }: UploadCheckpoint): Promise<void> {
    // A large file without an upload id has sent nothing yet. A small one is deleted only if the
    // object has the same bytes, so that a file of somebody else at this path stays.
    if (uploadId !== undefined) await this.removeParts(path, uploadId);
    else if (file.size < this.#sizes.inParts && (await this.#holds(path, file))) await this.delete([path]);
  }

  /** Parts that are still on their way outlast it, so it ends when the storage doesn't know the upload any more. */
  async removeParts(path: string, uploadId: string): Promise<void> {
    // An abort that succeeds is followed by another one, and only a 404 ends this early. After ten
    // successful ones it returns without an error.
    for (let attempt = 0; attempt < 10; attempt++) {
      try {
        await this.#access.ask(({ client, keyOf }) => client.abortMultipartUpload(keyOf(path), uploadId));
      } catch (error) {
        if (error instanceof StorageRefusal && error.status === 404) return;
        throw error;
      }
    }
  }

  async put(path: string, content: Blob, { isNew, signal }: WriteOptions = {}): Promise<void> {
    const headers = { "Content-Type": content.type || "application/octet-stream", ...(isNew && newOnly) };
    await this.#store(path, (access) => send(access, path, { body: content, headers, signal }));
  }

  async copy(from: string, to: string, { isNew }: WriteOptions = {}): Promise<void> {
    await this.#store(to, (access) => {
      // The key is encoded as a whole, slashes too: with the bucket "b" and the root "ann/", the
      // path "/a b.txt" gives "/b/ann%2Fa%20b.txt".
      const source = `/${access.bucket}/${encodeURIComponent(access.keyOf(from))}`;
      const headers = { "x-oss-copy-source": source, ...(isNew && newOnly) };
      // Without an answer it is given up: a second copy is as good as the first.
      return send(access, to, { headers, onlyReads: true, tries: 1 });
    });
  }

  async delete(paths: readonly string[]): Promise<readonly string[]> {
    const kept = await this.#access.ask(async ({ client, keyOf }) => {
      // Not quiet, so that the answer names what was deleted. A path whose key is missing there
      // counts as refused.
      const { deleted = [] } = await client.deleteMulti(paths.map(keyOf), { quiet: false });
      // The library's types tell of names, but the answer is records.
      const gone = new Set((deleted as unknown as { readonly Key: string }[]).map(({ Key }) => Key));
      return paths.filter((path) => !gone.has(keyOf(path)));
    });
    // Only a new grant tells that there is room again.
    if (this.isFull) this.#grant.renew();
    return kept;
  }

  link(path: string, { seconds, saveAs }: LinkOptions): Promise<string> {
    // The name is percent-encoded because headers don't carry all characters: "é.txt" becomes
    // "%C3%A9.txt". Without a name the link leaves the disposition out.
    const disposition = saveAs && `attachment; filename*=UTF-8''${encodeURIComponent(saveAs)}`;
    return this.#access.link(path, seconds, {
      ...(disposition && { response: { "content-disposition": disposition } }),
    });
  }

  previewLink(path: string, seconds: number, process?: string): Promise<string> {
    return this.#access.previewLink(path, seconds, process);
  }

  async #uploadParts(
    path: string,
    file: Blob,
    { checkpoint, onProgress, onBegin, signal }: UploadOptions,
  ): Promise<void> {
    // A checkpoint that has an id already continues that upload. For a new one, `onBegin` is
    // awaited before the first part goes, so the id can be noted while there is nothing to lose.
    if (checkpoint.uploadId === undefined) {
      checkpoint.uploadId = await this.#begin(path, file);
      await onBegin(checkpoint.uploadId);
    }
    const { uploadId } = checkpoint;
    // Neither of the steps above takes the signal, so an abort during them shows here. The
    // checkpoint has the id by then, and `takeBack` can use it.
    signal.throwIfAborted();
    // Parts grow only where 1 MiB each would make too many: 25 MiB give 25 parts, while 20 GiB
    // give 10,000 parts of 2,147,484 bytes, the last one shorter. The size must depend on nothing
    // that changes between tries, or the parts in the checkpoint would no longer fit.
    const partSize = Math.max(this.#sizes.smallestPart, Math.ceil(file.size / mostParts));
    const count = Math.ceil(file.size / partSize);
    // This type belongs to the request for a part. The type of the file itself was told in
    // `#begin`.
    const headers = { "Content-Type": "application/octet-stream" };
    const parts = await sendParts(
      file,
      {
        partSize,
        partNumbers: Array.from({ length: count }, (_, index) => index + 1),
        send: async (partNumber, body, way) => {
          const part = {
            body,
            headers,
            ...way,
            subResource: { partNumber: String(partNumber), uploadId },
          };
          // Each part gets access of its own, so one that is refused for old keys is signed and
          // sent again without the others.
          const answer = await this.#access.ask((access) => send(access, path, part));
          return answer.headers.get("ETag");
        },
        sent: checkpoint.sent,
      },
      { ...uploadPatience(signal), retryable: mayPass },
      onProgress,
    );
    // The storage wants the tags as it has written them, in quotation marks.
    const sent = parts.map(({ partNumber, etag }) => ({ number: partNumber, etag: `"${etag}"` }));
    // Asks for a new path once more, since another file may have come there while the parts were
    // on their way.
    await this.#store(path, ({ client, keyOf }) =>
      client.completeMultipartUpload(keyOf(path), uploadId, sent, { headers: { ...newOnly } }),
    );
  }

  #begin(path: string, file: Blob): Promise<string> {
    return this.#store(path, async ({ client, keyOf }) => {
      const mime = file.type || "application/octet-stream";
      const { uploadId } = await client.initMultipartUpload(keyOf(path), { mime, headers: { ...newOnly } });
      return uploadId;
    });
  }

  async #sizeOf(path: string): Promise<number | undefined> {
    // In sorted order a path comes before all longer ones that begin with it, so one result is
    // enough. If it is another path, such as "/a.txt" for "/a", there is no object here.
    const [found] = (await this.list({ prefix: path, limit: 1 })).objects;
    return found?.path === path ? found.size : undefined;
  }

  async #holds(path: string, content: Blob): Promise<boolean> {
    // Another size settles it without a download. Otherwise both contents are read into memory
    // whole, which is why callers ask this for small files only.
    if ((await this.#sizeOf(path)) !== content.size) return false;
    const link = await this.link(path, { seconds: requestSeconds });
    const answer = await fetchSuccess(link, { send: fetch, credentials: "omit" });
    const [there, here] = (await Promise.all([answer.arrayBuffer(), content.arrayBuffer()])).map(
      (buffer) => new Uint8Array(buffer),
    );
    return there!.every((byte, index) => byte === here![index]);
  }

  /** What may only be new is refused in the same words as by the explorer. */
  async #store<T>(path: string, work: (access: Access) => Promise<T>): Promise<T> {
    try {
      return await this.#access.ask(work);
    } catch (error) {
      // The refusal has this form whether it came from the library, by way of `ask`, or from
      // `send`.
      const isTaken = error instanceof StorageRefusal && error.code === "FileAlreadyExists";
      throw isTaken ? new EntryNameError("taken", nameOf(path)) : error;
    }
  }
}

function send(
  { sign }: Access,
  path: string,
  { headers, subResource, ...request }: SentObject,
): Promise<Response> {
  // The signature covers these headers, so the request below must carry the same ones, or the
  // service refuses it.
  const signed = { ...headers, ...(subResource && { subResource }) } as OSS.SignatureUrlOptions;
  return fetchSuccess(sign(path, requestSeconds, { method: "PUT", ...signed }), {
    send: fetch,
    ...request,
    method: "PUT",
    headers,
    credentials: "omit",
    // `ask` mends only a `StorageRefusal`, and `upload` looks for its status, so a failed answer
    // must become one here.
    toError: (answer) => StorageRefusal.fromAnswer(answer),
  });
}
