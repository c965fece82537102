/*
 * Keeps one update status and moves it through check, download and installation for a packaged
 * program. A check first takes up what the pending record says, then asks the feed and shows what
 * it found; downloads and installations run in their own objects, which share this one's context.
 * Status changes made through the context's `show` are stored and sent to listeners, while those
 * made in `#restoreStatus` are only stored. A check and a download each end the retries left by an
 * earlier check, so an old wait can't go on beside newer work.
 */
import { errorMessageOf } from "#/base/error-message";
import { singleFlight } from "#/base/single-flight";
import { sleep as realSleep, type Sleep } from "#/base/sleep";
import { ConnectionService } from "#/channel/connection-service";
import type { Telemetry } from "#/contracts/host/telemetry";
import {
  type AppVersionInfo,
  type UpdateCheckResult,
  type Updates,
  updateServiceId,
  type UpdateState,
  type UpdateStatus,
  type UpdateTrigger,
} from "#/contracts/host/updates";
import type { Shell, ShellApp } from "../shell/shell";
import { awaitMissingAsset, findRelease, showRelease } from "./update-check";
import type { UpdateContext } from "./update-context";
import { UpdateDownload } from "./update-download";
import { failUpdate, isMissingAsset } from "./update-errors";
import { UpdateInstallation } from "./update-installation";
import { PendingUpdateFile } from "./update-records";
import { type LoadUpdater, loadSystemUpdater, type Release, Updater, updateFeedURL } from "./updater";

interface UpdateOptions {
  readonly shell: Pick<Shell, "app" | "session">;
  readonly releaseURL: string;
  readonly telemetry: Pick<Telemetry, "capture">;
  readonly loadUpdater?: LoadUpdater | undefined;
  readonly now?: () => number;
  readonly sleep?: Sleep;
}

/** Finds, downloads and installs new versions of a packaged program. One that runs from a checkout finds none. */
export class UpdateService extends ConnectionService<{ statusChanged: UpdateStatus }> implements Updates {
  /** Callers that come while a check runs share it. */
  readonly checkForUpdate = singleFlight(
    (trigger: UpdateTrigger = "manual") => this.#check(trigger),
    (_trigger?: UpdateTrigger) => "one at a time",
  );

  readonly #app: ShellApp;
  readonly #context: UpdateContext;
  readonly #installation: UpdateInstallation;
  readonly #sleep: Sleep;
  #status: UpdateStatus = { status: "idle" };
  /**
   * Set once a check has an answer, a missing file included. A check that fails otherwise leaves
   * this and `#lastCheck` as they were.
   */
  #checkedAt: string | undefined;
  #lastCheck: UpdateCheckResult | undefined;
  #download: UpdateDownload | undefined;
  /** Ends the checks that follow one that met a missing file. */
  #retries = new AbortController();
  #isInstalling = false;

  constructor(options: UpdateOptions) {
    super(updateServiceId);
    const { shell, releaseURL, telemetry, loadUpdater = loadSystemUpdater } = options;
    const { now = Date.now, sleep = realSleep } = options;
    const { platform, userDataPath, version } = shell.app;
    // The promise is kept, not its result, so callers that overlap get the same Updater. That
    // matters because the Updater remembers its running download and whether one has finished.
    let updater: Promise<Updater> | undefined;
    this.#app = shell.app;
    this.#context = {
      shell,
      telemetry,
      pending: new PendingUpdateFile(userDataPath, version),
      now,
      loadUpdater: () =>
        (updater ??= loadUpdater().then(
          (loaded) => new Updater(loaded, updateFeedURL(releaseURL, platform, process.arch)),
        )),
      // Stores before it sends, so a listener that asks for the state at once gets the status it
      // was just told.
      show: (status) => {
        this.#status = status;
        this.send("statusChanged", status);
      },
    };
    this.#installation = new UpdateInstallation(this.#context);
    this.#sleep = sleep;
  }

  async getCurrentVersion(): Promise<AppVersionInfo> {
    const { version, packaged, platform, locale } = this.#app;
    const appName = locale.startsWith("zh") ? "Zavik AI (ZAVIK AI)" : "ZAVIK AI";
    return { appName, version, isPackaged: packaged, platform, arch: process.arch };
  }

  async getUpdateState(): Promise<UpdateState> {
    // Lets a caller that asks before the first check learn of an update downloaded in an earlier
    // run.
    await this.#restoreStatus();
    return {
      checkedAt: this.#checkedAt,
      currentVersion: await this.getCurrentVersion(),
      status: this.#status,
      update: this.#lastCheck,
    };
  }

  async downloadUpdate(trigger: UpdateTrigger = "manual"): Promise<void> {
    if (!this.#app.packaged || this.#status.status === "downloaded") return;
    // Later callers join the running download, whose trigger stays that of the first.
    this.#download ??= this.#startDownload(trigger);
    await this.#download.finished;
  }

  async cancelDownload(): Promise<void> {
    this.#download?.cancel();
    // Forgotten at once, without waiting for the cancelled download to settle, so the next
    // `downloadUpdate` starts a new one instead of joining the one that is ending.
    this.#download = undefined;
  }

  async quitAndInstall(): Promise<void> {
    if (!this.#app.packaged || this.#isInstalling) return;
    this.#isInstalling = true;
    try {
      await this.#installation.start();
    } finally {
      // Reset after a failure too, or no later call could try the installation again.
      this.#isInstalling = false;
    }
  }

  /** Reports whether the installation that ended the last run has put its version in place. */
  async restoreApplyOutcome(): Promise<void> {
    if (this.#app.packaged) await this.#installation.reportOutcome();
  }

  override dispose(): void {
    this.#download?.dispose();
    this.#retries.abort();
    super.dispose();
  }

  async #check(trigger: UpdateTrigger): Promise<UpdateCheckResult> {
    const { show, now } = this.#context;
    await this.#restoreStatus();
    // Taken after the restore and before "checking" is shown, so it can hold a downloaded update
    // to go back to.
    const before = this.#status;
    show({ status: "checking" });
    if (!this.#app.packaged) {
      show({ status: "not-available" });
      return { hasUpdate: false };
    }
    this.#retries.abort();
    let release: Release | undefined;
    let isMissing = false;
    try {
      release = await findRelease(this.#context, trigger);
    } catch (error) {
      if (!isMissingAsset(error)) {
        // What is downloaded stays on offer, whether the feed can be reached or not.
        if (trigger === "manual" && before.status !== "downloaded") {
          failUpdate(this.#context, "Check for update failed", error);
        }
        // Without this the status would stay at "checking" after the check has failed.
        show(before);
        throw error;
      }
      const message = errorMessageOf(error);
      console.warn("[Updater] Ignore update candidate because asset is missing (404):", message);
      // `release` stays undefined here, so the check is recorded below with its time and
      // `hasUpdate: false`, and doesn't throw.
      isMissing = true;
    }
    this.#checkedAt = new Date(now()).toISOString();
    this.#lastCheck = release ? { hasUpdate: true, ...release.update } : { hasUpdate: false };
    if (isMissing) {
      show({ status: "not-available" });
      // The controller before this one was aborted above and can't be used again. The wait isn't
      // awaited, so the caller gets the answer now while the retries go on.
      this.#retries = new AbortController();
      void awaitMissingAsset(this.#context, this.#retries.signal, this.#sleep);
    } else {
      await showRelease(this.#context, release);
    }
    return this.#lastCheck;
  }

  #startDownload(trigger: UpdateTrigger): UpdateDownload {
    this.#retries.abort();
    const download = new UpdateDownload(this.#context, trigger);
    const forget = () => {
      // A cancelled download may settle after its successor has begun: if A is cancelled and B
      // started, A's end must not remove B.
      if (this.#download === download) this.#download = undefined;
    };
    // Passed for both outcomes, so a failed download is forgotten too and this side chain never
    // rejects. Callers still get the failure from `finished`.
    download.finished.then(forget, forget);
    return download;
  }

  /** An update that was downloaded before the program started is still there, unless it is what runs now. */
  async #restoreStatus(): Promise<void> {
    const { pending } = this.#context;
    const record = await pending.load();
    if (!record) return;
    const { targetVersion: version, releaseNotes, releaseDate } = record;
    // The recorded version is the one running, for example 1.4.0 in both places, so the record has
    // served its purpose and must no longer offer an update.
    if (version === this.#app.version) {
      await pending.clear();
      if (this.#status.status === "downloaded" && this.#status.version === version) {
        this.#status = { status: "idle" };
      }
    } else if (this.#status.status === "idle") {
      // Only an idle status is replaced, so one set by a running check or download survives.
      // Nothing is sent: `getUpdateState` returns it, and `#check` shows a status of its own right
      // after.
      this.#status = { status: "downloaded", version, releaseNotes, releaseDate };
    }
  }
}
