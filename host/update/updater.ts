import type { AppUpdater } from "electron-updater";
import type { DownloadProgress, OfferedUpdate } from "#/contracts/host/updates";

export type LoadUpdater = () => Promise<AppUpdater>;

/** Loaded when it is first needed, since only a packaged program has one. */
export const loadSystemUpdater: LoadUpdater = async () =>
  (await import("electron-updater")).default.autoUpdater;

/** A newer version, as the feed offers it. */
export interface Release {
  readonly update: OfferedUpdate;
  readonly artifactBytes: number;
  /** Above 0 when the parts that changed can be downloaded alone. */
  readonly blockmapBytes: number;
  /** Ends when the version is there and its checksum is right. */
  download(options?: DownloadOptions): Promise<void>;
}

interface DownloadOptions {
  readonly signal?: AbortSignal;
  readonly onProgress?: (progress: DownloadProgress) => void;
}

/** The program's updater, without its events: each answer belongs to the call that asked for it. */
export class Updater {
  readonly #updater: AppUpdater;
  #download: Promise<unknown> = Promise.resolve();
  #hasDownload = false;

  constructor(updater: AppUpdater, feedURL: string) {
    this.#updater = updater;
    updater.logger = null;
    updater.autoDownload = false;
    updater.autoInstallOnAppQuit = false;
    updater.disableWebInstaller = true; // it would load a part that nobody has signed
    updater.setFeedURL({ provider: "generic", url: feedURL });
  }

  /** Tells whether a version was downloaded since the program started. */
  get hasDownload(): boolean {
    return this.#hasDownload;
  }

  async check(): Promise<Release | undefined> {
    const result = await this.#updater.checkForUpdates();
    if (!result?.isUpdateAvailable) return undefined;
    const { version, releaseNotes, releaseDate, files } = result.updateInfo;
    const file = files[0] as { readonly size?: unknown; readonly blockMapSize?: unknown } | undefined;
    return {
      update: { version, releaseNotes: notesOf(releaseNotes), releaseDate },
      artifactBytes: numberOf(file?.size),
      blockmapBytes: numberOf(file?.blockMapSize),
      download: async ({ signal, onProgress = () => {} } = {}) => {
        // The updater runs one download at a time: even while a cancelled one ends, it would answer with that one.
        await this.#download.catch(() => {});
        signal?.throwIfAborted();
        this.#hasDownload = false;
        const token = result.cancellationToken!;
        const cancel = () => token.cancel();
        signal?.addEventListener("abort", cancel, { once: true });
        this.#updater.on("download-progress", onProgress);
        try {
          await (this.#download = this.#updater.downloadUpdate(token));
          this.#hasDownload = true;
        } finally {
          this.#updater.off("download-progress", onProgress);
          signal?.removeEventListener("abort", cancel);
        }
      },
    };
  }

  /** Quits the program, puts the new version in its place and starts that. Settles only when this fails. */
  quitAndInstall(): Promise<never> {
    return new Promise((_resolve, reject) => {
      this.#updater.once("error", reject);
      this.#updater.quitAndInstall();
    });
  }
}

/** Where the updates for one kind of machine are. They run as programs, so nobody on the way may change them. */
export function updateFeedURL(releaseURL: string, platform: string, arch: string): string {
  const { protocol, hostname } = new URL(releaseURL);
  const isThisMachine = /^(localhost|127(\.\d+){3}|\[::1\])$/.test(hostname);
  if (protocol !== "https:" && !isThisMachine) throw new Error("Updates come over https only");
  return `${releaseURL}/release/apps/zavik-ai/${platform}/${arch}`;
}

function notesOf(notes: string | readonly { readonly note: string | null }[] | null | undefined) {
  return typeof notes === "string" ? notes : notes?.map(({ note }) => note).join("\n\n");
}

const numberOf = (value: unknown) => (typeof value === "number" ? value : 0);
