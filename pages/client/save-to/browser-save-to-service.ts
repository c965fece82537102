/*
 * Saves media, raw content or a batch of files from the page, and reports progress to listeners
 * for single media that carry an operation id. A single file is fetched up to its headers, then
 * the user picks a place, and only then is the body read and written or handed over as a download.
 * A batch is held in memory as a whole before the folder is asked for. A dismissed dialog ends as
 * canceled, while a browser without dialogs falls back to links.
 */
import { EventEmitter } from "#/base/event-emitter";
import type { Dispose } from "#/base/lifetime";
import {
  batchFileName,
  chooseDownloadFileName,
  chooseExtension,
  dedupeFileName,
  textFileName,
} from "#/base/saved-media/file-name";
import { signatureLength, sniffImageExtension } from "#/base/saved-media/image-signature";
import { chunksOf, TransferMeter, type TransferProgress } from "#/base/saved-media/transfer";
import { isWebAddress } from "#/base/web-address";
import type { SaveOptions, SaveProgress, SaveRequest, SaveResult } from "#/contracts/host/save-to";
import { copyImage } from "./copy-image";
import { fetchMedia } from "./fetch-media";
import { downloadByLink, downloadFrom, pickFile, pickFolder } from "./file-pickers";
import { responseToBlobWithProgress } from "./response-to-blob";
import type { SaveToService } from "./save-to-service";

const canceled: SaveResult = { status: "canceled" };
const saved: SaveResult = { status: "saved" };

/** Saves by the browser's own means: its file dialogs where it has them, and else as downloads. */
export class BrowserSaveToService implements SaveToService {
  readonly #events = new EventEmitter<{ saveProgress: SaveProgress }>();

  async save(...[type, source, options]: SaveRequest): Promise<SaveResult> {
    switch (type) {
      case "media":
        return this.#saveMedia(source, typeof options === "string" ? { suggestedName: options } : options);
      case "raw":
        // Wrapped as a response, raw content takes the same way to disk as fetched media.
        return saveResponse(new Response(source), textFileName(options));
      case "multimedia":
        return saveAll(source, options);
      default:
        throw new Error(`Unknown save type: ${String(type)}`);
    }
  }

  copyMedia(url: string): Promise<void> {
    return copyImage(url);
  }

  onSaveProgress(listener: (progress: SaveProgress) => void): Dispose {
    return this.#events.on("saveProgress", listener);
  }

  dispose(): void {
    this.#events.dispose();
  }

  async #saveMedia(url: string, { suggestedName, operationId }: SaveOptions = {}): Promise<SaveResult> {
    const transfer = new AbortController();
    try {
      // Only a failure that `isUnreadable` accepts turns into `undefined` and leaves the file to
      // the browser; any other rejects the save.
      const response = await fetchMedia(url, transfer.signal).catch((error: unknown) => {
        if (isUnreadable(url, error)) return undefined;
        throw error;
      });
      if (!response) {
        downloadFrom(url, chooseDownloadFileName({ src: url, suggestedName }));
        return { status: "left-to-browser" };
      }
      const contentType = response.headers.get("content-type");
      const name = chooseDownloadFileName({ src: url, contentType, suggestedName });
      // The `await` matters: without it the `finally` below would abort the transfer while the
      // body is still being read.
      return await saveResponse(response, name, (progress) => {
        if (operationId !== undefined) this.#events.emit("saveProgress", { operationId, ...progress });
      });
    } finally {
      // After a dismissed dialog this stops the download, whose body hasn't been read.
      transfer.abort(); // nobody reads what is still under way
    }
  }
}

/** Many servers let pages show their files, but not read them. A browser doesn't tell that from a server that is away. */
const isUnreadable = (url: string, error: unknown) =>
  error instanceof TypeError && isWebAddress(url) && navigator.onLine;

async function saveResponse(
  response: Response,
  name: string,
  onProgress: (progress: TransferProgress) => void = () => {},
): Promise<SaveResult> {
  const file = await pickFile(name);
  if (file === "dismissed") return canceled;
  if (file) await writeFile(file, response, onProgress);
  else downloadByLink(await responseToBlobWithProgress(response, onProgress), name);
  return saved;
}

/** Everything is fetched before the first file is written. */
async function saveAll(urls: readonly string[], prefix?: string): Promise<SaveResult> {
  // One address that fails rejects the whole batch here, with nothing written yet.
  const files: { readonly name: string; readonly content: Blob }[] = [];
  for (const [index, url] of urls.entries()) {
    const content = await (await fetchMedia(url)).blob();
    // The first bytes may tell an image's kind where the address or the content type doesn't.
    const head = new Uint8Array(await content.slice(0, signatureLength).arrayBuffer());
    const { extension } = chooseExtension(url, content.type, "bin", sniffImageExtension(head));
    // The index keeps names within the batch apart: the third file ends in `-2` and its extension.
    files.push({ name: `${batchFileName(prefix)}-${index}.${extension}`, content });
  }
  const folder = await pickFolder();
  if (folder === "dismissed") return canceled;
  if (!folder) {
    for (const { name, content } of files) downloadByLink(content, name);
    return saved;
  }
  const used = new Set<string>();
  // Lower case, since on many file systems `Cat.png` and `cat.png` are the same file.
  for await (const name of folder.keys()) used.add(name.toLowerCase());
  for (const { name, content } of files) {
    // For a name already taken, `create: true` would give the existing file, and writing would
    // replace its content.
    const file = await folder.getFileHandle(dedupeFileName(used, name), { create: true });
    await writeFile(file, new Response(content));
  }
  return saved;
}

/** The browser puts the content in place when the file is closed, so that what breaks off changes nothing. */
async function writeFile(
  file: FileSystemFileHandle,
  response: Response,
  onProgress: (progress: TransferProgress) => void = () => {},
): Promise<void> {
  const writable = await file.createWritable();
  try {
    const meter = new TransferMeter(response, onProgress);
    for await (const chunk of chunksOf(response)) {
      // Waiting for each write keeps a fast download from piling up in memory, and progress counts
      // only what has been written.
      await writable.write(chunk);
      meter.add(chunk.length);
    }
    // Closing comes before `finish`, as it can still fail and the content isn't in place until
    // then.
    await writable.close();
    meter.finish();
  } catch (error) {
    // A failure to abort is swallowed, so that the caller gets the error that broke the writing
    // off.
    await writable.abort().catch(() => {});
    throw error;
  }
}
