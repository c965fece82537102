/*
 * Turns explorer entries into links or texts. The entries are first flattened to file paths, a
 * folder giving only what lies directly in it. Then each path gets either a link from the storage,
 * or a favorite: the content of a .txt file, or a link signed by the console server. Texts are
 * read through a short-lived storage link, too, so previews and text favorites share one way of
 * reading.
 */
import { needed, recordReader, textOf } from "#/base/read-fields";
import type { SignatureInput } from "#/contracts/storage";
import { ConsoleAPIError, consoleRequest } from "#/pages/client/console-request";
import { backendEndpointTables } from "#/pages/client/endpoints";
import { fetchSuccess } from "#/pages/client/request";
import { RequestError } from "#/pages/client/request-error";
import { listObjects } from "./change-entries";
import { type FileEntry, isFolder } from "./file-entry";
import { inBatches } from "./in-batches";
import type { ObjectStorage } from "./object-storage";

/** A text as it is, or a link that lasts for a week. */
export type FavoriteFileResult =
  | { readonly type: "text"; readonly content: string }
  | { readonly type: "url"; readonly url: string };

const linkSeconds = 3600;
const favoriteSeconds = 7 * 24 * 3600;
const favoritesAtOnce = 100;
const previewBytes = 10_240;

/** Turns stored files into what other programs and other days can read. */
export class FileLinks {
  readonly #storage: ObjectStorage;

  constructor(storage: ObjectStorage) {
    this.#storage = storage;
  }

  /** A link for each file, and for each one that lies directly in a chosen folder. */
  async linksOf(entries: readonly FileEntry[]): Promise<string[]> {
    const paths = await this.#filesOf(entries);
    return Promise.all(paths.map((path) => this.#storage.link(path, { seconds: linkSeconds })));
  }

  /** Texts and lasting links of the same files, in the same order. */
  async favoritesOf(entries: readonly FileEntry[]): Promise<FavoriteFileResult[]> {
    return inBatches(await this.#filesOf(entries), favoritesAtOnce, (path) => this.#favoriteOf(path));
  }

  /** The beginning of a text. */
  async textOf(path: string, mostBytes = previewBytes): Promise<{ content: string; truncated: boolean }> {
    try {
      // Both ends of a range count, hence the minus one: 10240 bytes are 0 to 10239.
      const response = await this.#read(path, { Range: `bytes=0-${mostBytes - 1}` });
      // The total stands after the slash: "bytes 0-10239/50000" gives 50000, so the text is
      // truncated. Without that header the total is 0, and the text counts as whole.
      const total = Number(response.headers.get("content-range")?.split("/")[1] ?? 0);
      return { content: await response.text(), truncated: total > mostBytes };
    } catch (error) {
      // An empty file has no beginning.
      if (error instanceof RequestError && error.status === 416) return { content: "", truncated: false };
      throw error;
    }
  }

  async #filesOf(entries: readonly FileEntry[]): Promise<string[]> {
    const paths: string[] = [];
    for (const entry of entries) {
      const found = isFolder(entry)
        ? await listObjects(this.#storage, { prefix: entry.key, isFlat: true })
        : [{ path: entry.key }];
      // Paths that end with "/" mark folders and have no content to link to. The order of the
      // entries is kept, on which the order of the results rests.
      for (const { path } of found) if (!path.endsWith("/")) paths.push(path);
    }
    return paths;
  }

  async #favoriteOf(path: string): Promise<FavoriteFileResult> {
    // No range is sent here, so the whole text is held in memory, however long it is.
    if (/\.txt$/i.test(path)) return { type: "text", content: await (await this.#read(path)).text() };
    // The signature takes the key without the leading "/": "/docs/a.pdf" becomes "docs/a.pdf".
    const input: SignatureInput = { method: "GET", key: path.slice(1), expires: favoriteSeconds };
    const { url } = await consoleRequest(
      `${backendEndpointTables.PROD.consoleServerURL}/api/sts/signature_url/self`,
      recordReader({ url: needed(textOf) }),
      { method: "POST", body: JSON.stringify(input) },
      (message, status, explanation) =>
        new ConsoleAPIError(`Failed to create self signature url: ${message}`, status, explanation),
    );
    return { type: "url", url };
  }

  async #read(path: string, headers: HeadersInit = {}): Promise<Response> {
    const link = await this.#storage.link(path, { seconds: linkSeconds });
    // The link alone has to grant access, as no cookies go with it.
    return fetchSuccess(link, { headers, send: fetch, credentials: "omit" });
  }
}
