/*
 * Answers the pages' requests to save media, text or a batch of media, and to copy an image to the
 * clipboard. A single download is streamed: its first bytes settle the name, a dialog asks for the
 * place, and the rest then flows to the disk while a meter reports progress. A batch is fetched
 * whole before a folder is asked for, and local files are copied from an open handle. Every way of
 * saving ends in the same write step, which also marks the file and records its path.
 */
import { open } from "node:fs/promises";
import path from "node:path";
import { batchFileName, chooseDownloadFileName, textFileName } from "#/base/saved-media/file-name";
import { signatureLength, sniffImageExtension } from "#/base/saved-media/image-signature";
import { chunksOf, requireSuccess, TransferMeter, wholeOf } from "#/base/saved-media/transfer";
import { timeLimit } from "#/base/time-limit";
import { ConnectionService } from "#/channel/connection-service";
import {
  type SaveOptions,
  type SaveProgress,
  type SaveRequest,
  type SaveResult,
  type SaveTo,
  saveToServiceId,
} from "#/contracts/host/save-to";
import { freePath } from "../free-path";
import type { Shell } from "../shell/shell";
import { isOnThisMachine } from "../this-machine";
import { markFromInternet } from "./mark-from-internet";
import { writeWhole } from "./write-whole";

/**
 * The signal stays with the body of the answer, so this bounds the whole transfer and not just the
 * wait for its start.
 */
const longestTransferMs = 30 * 60 * 1000;

/** Saves what the pages show where the user wants it, and copies images. */
export class SaveToService extends ConnectionService<{ saveProgress: SaveProgress }> implements SaveTo {
  readonly #shell: Pick<Shell, "app" | "desktop" | "session">;
  readonly #savedPaths: Set<string>;

  /** Adds each file that it saves to `savedPaths`. */
  constructor(shell: Pick<Shell, "app" | "desktop" | "session">, savedPaths: Set<string>) {
    super(saveToServiceId);
    this.#shell = shell;
    this.#savedPaths = savedPaths;
  }

  async save(...[type, source, options]: SaveRequest): Promise<SaveResult> {
    switch (type) {
      case "media":
        // For a local file the options are not used: it keeps its own name as the suggestion, and
        // no progress is sent.
        if (isOnThisMachine(source)) return this.#saveCopy(source);
        return this.#saveMedia(source, typeof options === "string" ? { suggestedName: options } : options);
      case "raw":
        return this.#saveText(source, options);
      case "multimedia":
        return this.#saveAll(source, options);
      // The types rule this out, but a request comes over the channel and may hold anything.
      default:
        throw new Error(`Unknown save type: ${String(type)}`);
    }
  }

  async copyMedia(url: string): Promise<void> {
    const { bytes } = await this.#fetchWhole(url);
    if (!(await this.#shell.desktop.writeImage(bytes))) throw new Error("Failed to decode image");
  }

  /** Brings the content from the connection to the disk, and never holds more than a piece of it. */
  async #saveMedia(url: string, { suggestedName = "preview", operationId }: SaveOptions = {}) {
    const transfer = new AbortController();
    try {
      const response = await this.#fetch(url, transfer.signal);
      const chunks = chunksOf(response);
      // The name needs the first bytes, as they tell the real kind. The rest stays unread until
      // the user has chosen a file.
      const head = await firstBytes(chunks);
      const filePath = await this.#chooseFile(nameOf(response, url, suggestedName, head));
      if (!filePath) return canceled;
      const meter = new TransferMeter(response, (progress) => {
        if (operationId !== undefined) this.send("saveProgress", { operationId, ...progress });
      });
      await this.#write(filePath, measured(head, chunks, meter));
      // Only after the writing has succeeded, since this reports 100 percent, and the total where
      // no length was told.
      meter.finish();
      return { status: "saved", filePath } as const;
    } finally {
      transfer.abort(); // wherever it stands
    }
  }

  async #saveCopy(original: string): Promise<SaveResult> {
    // Check and copy use one handle, so they see the same file even if the path is replaced while
    // the dialog is open.
    const file = await open(original);
    try {
      if (!(await file.stat()).isFile()) throw new Error(`This is no file: ${original}`);
      const filePath = await this.#chooseFile(path.basename(original));
      if (!filePath) return canceled;
      // The stream must leave the handle open, as the finally block closes it.
      await this.#write(filePath, file.createReadStream({ autoClose: false }));
      return { status: "saved", filePath };
    } finally {
      await file.close();
    }
  }

  async #saveText(text: string, extension?: string): Promise<SaveResult> {
    const filePath = await this.#chooseFile(textFileName(extension));
    if (!filePath) return canceled;
    await this.#write(filePath, text);
    return { status: "saved", filePath };
  }

  async #saveAll(urls: readonly string[], prefix?: string): Promise<SaveResult> {
    // If one fetch fails, the whole batch does, before a dialog opens or a file is written.
    const files = await Promise.all(
      urls.map(async (url) => {
        const { response, bytes } = await this.#fetchWhole(url);
        return { name: nameOf(response, url, batchFileName(prefix), bytes), bytes };
      }),
    );
    const folder = await this.#shell.desktop.folderDialog();
    if (!folder) return canceled;
    const filePaths: string[] = [];
    // One after the other: a free name is looked up on the disk, so each file must be there before
    // the next name is sought. At the same time, two files of equal name could both get
    // "plot_preview-2.png".
    for (const { name, bytes } of files) {
      const filePath = await freePath(folder, name);
      await this.#write(filePath, bytes);
      filePaths.push(filePath);
    }
    // With no addresses filePath is undefined and filePaths empty.
    return { status: "saved", filePath: filePaths[0], filePaths };
  }

  async #chooseFile(name: string): Promise<string | undefined> {
    const extension = path.extname(name);
    const kind = extension.slice(1);
    const chosen = await this.#shell.desktop.saveDialog({
      defaultPath: name,
      ...(kind && { filters: [{ name: `${kind.toUpperCase()} file`, extensions: [kind] }] }),
    });
    // "mine" gets the extension of the offered name, "mine.jpg" keeps its own, and undefined, for
    // a closed dialog, passes through.
    return chosen && (path.extname(chosen) ? chosen : chosen + extension);
  }

  async #fetch(url: string, ...ends: readonly AbortSignal[]): Promise<Response> {
    const signal = AbortSignal.any([...ends, timeLimit(longestTransferMs)]);
    return requireSuccess(await this.#shell.session.fetch(url, { signal }));
  }

  async #fetchWhole(url: string) {
    const response = await this.#fetch(url);
    return { response, bytes: await (await wholeOf(response)).bytes() };
  }

  /**
   * The order matters: a failed write throws, so it leaves neither a mark nor a recorded path. A
   * failed mark is only logged, and the file still counts as saved.
   */
  async #write(filePath: string, content: Parameters<typeof writeWhole>[1]): Promise<void> {
    await writeWhole(filePath, content);
    await markFromInternet(filePath, this.#shell.app.platform);
    this.#savedPaths.add(filePath);
  }
}

const canceled: SaveResult = { status: "canceled" };

/** As many bytes as tell the kind of the content, or all when there are fewer. */
async function firstBytes(chunks: AsyncGenerator<Uint8Array, void>): Promise<Uint8Array> {
  let head = Buffer.alloc(0);
  while (head.length < signatureLength) {
    // Calls next() by hand, because leaving a for-await loop would close the generator, and the
    // rest of the content could no longer be read. The last piece is kept whole, so the head may
    // be longer than the signature.
    const next = await chunks.next();
    if (next.done) break;
    head = Buffer.concat([head, next.value]);
  }
  return head;
}

/**
 * Puts the head back in front of the rest. A generator goes on only when the next piece is wanted,
 * so each piece is counted after the writer has taken it.
 */
async function* measured(head: Uint8Array, rest: AsyncIterable<Uint8Array>, meter: TransferMeter) {
  yield head;
  meter.add(head.length);
  for await (const chunk of rest) {
    yield chunk;
    meter.add(chunk.length);
  }
}

const nameOf = (response: Response, src: string, suggestedName: string, content: Uint8Array) =>
  chooseDownloadFileName({
    src,
    contentType: response.headers.get("content-type"),
    suggestedName,
    detectedExtension: sniffImageExtension(content),
  });
