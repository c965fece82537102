/*
 * Takes one update from the check of the feed to the saved record, and turns what happens on the
 * way into statuses and telemetry. The constructor starts the work at once. One abort signal ties
 * the parts together: the updater gets it along with the download, #show() drops every status once
 * it has fired, and failures after that end quietly. Both cancel() and dispose() fire it, but only
 * cancel() shows and reports something first.
 */
import { randomUUID } from "node:crypto";
import { errorMessageOf } from "#/base/error-message";
import type { DownloadProgress, UpdateStatus, UpdateTrigger } from "#/contracts/host/updates";
import { bucketDuration } from "../telemetry/bucket-duration";
import type { UpdateContext } from "./update-context";
import { failUpdate, isCancellation, isMissingAsset, updateErrorCategory } from "./update-errors";
import type { Release } from "./updater";

/** One download of an update, from its start to its end. Once it is cancelled, nothing that still arrives is shown. */
export class UpdateDownload {
  /** Fails with the download. A cancelled one doesn't fail. */
  readonly finished: Promise<void>;
  readonly #context: UpdateContext;
  readonly #trigger: UpdateTrigger;
  readonly #cancelling = new AbortController();
  /**
   * Undefined until the check has answered; a cancel before that sends no telemetry.
   */
  #release: Release | undefined;
  #progress: DownloadProgress | undefined;

  constructor(context: UpdateContext, trigger: UpdateTrigger) {
    this.#context = context;
    this.#trigger = trigger;
    // Has to come last: #run() works synchronously up to its first await, and needs the fields set
    // above.
    this.finished = this.#run();
  }

  cancel(): void {
    if (this.#release) {
      void this.#context.telemetry.capture("app_update_download_cancelled", {
        target_version: this.#release.update.version,
        percent_bucket: percentBucket(this.#progress?.percent),
        downloaded_bytes: this.#progress?.transferred ?? 0,
      });
    }
    // Must come before dispose(), since #show() lets nothing through once the signal has fired.
    this.#show({ status: "idle" });
    this.dispose();
  }

  /** Ends the download without a word. */
  dispose(): void {
    this.#cancelling.abort();
  }

  #show(status: UpdateStatus): void {
    if (!this.#cancelling.signal.aborted) this.#context.show(status);
  }

  async #run(): Promise<void> {
    this.#show({ status: "downloading" });
    try {
      const updater = await this.#context.loadUpdater();
      this.#release = await updater.check();
      if (this.#release) await this.#download(this.#release);
      else this.#show({ status: "not-available" });
    } catch (error) {
      // After a cancel any error is taken for its consequence, so finished resolves.
      if (this.#cancelling.signal.aborted) return;
      if (isCancellation(error)) {
        this.#show({ status: "idle" });
      } else if (isMissingAsset(error)) {
        const message = errorMessageOf(error);
        console.warn("[Updater] Skip update because download asset is missing (404):", message);
        this.#show({ status: "not-available" });
      } else if (this.#trigger === "app_start") {
        // An update that was found before the failure stays on offer; without one the status goes
        // back to "idle". The error itself isn't shown, but finished still fails with it.
        this.#show(this.#release ? { status: "available", ...this.#release.update } : { status: "idle" });
        throw error;
      } else {
        failUpdate({ show: (status) => this.#show(status) }, "Download failed", error);
      }
    }
  }

  async #download(release: Release): Promise<void> {
    const { shell, pending, telemetry, now } = this.#context;
    const { update, artifactBytes, blockmapBytes } = release;
    const currentVersion = shell.app.version;
    const { signal } = this.#cancelling;
    // A cancel during the check comes before there is a download to stop, so it takes effect here,
    // before a start is reported.
    if (signal.aborted) return;
    const startedAt = now();
    const versions = { from_version: currentVersion, target_version: update.version };
    const outcome = () => ({
      ...versions,
      duration_ms: bucketDuration(now() - startedAt),
      downloaded_bytes: this.#progress?.transferred ?? 0,
    });
    void telemetry.capture("app_update_download_started", {
      ...versions,
      artifact_bytes: artifactBytes,
      blockmap_bytes: blockmapBytes,
      differential_candidate: blockmapBytes > 0,
    });
    try {
      await release.download({
        signal,
        onProgress: ({ percent, bytesPerSecond, total, transferred }) => {
          this.#progress = { percent, bytesPerSecond, total, transferred };
          this.#show({ status: "downloading", progress: this.#progress });
        },
      });
    } catch (error) {
      // A cancellation is no failure, whether the signal or the error tells of it.
      if (!signal.aborted && !isCancellation(error)) {
        const error_category = updateErrorCategory(error);
        void telemetry.capture("app_update_download_failed", { ...outcome(), error_category });
      }
      throw error;
    }
    // Saved before "downloaded" is shown, so that an installation begun on that status finds the
    // record. A failed save only warns, and the download still counts.
    await pending.save({
      attemptId: randomUUID(),
      fromVersion: currentVersion,
      targetVersion: update.version,
      downloadedAt: now(),
      releaseNotes: update.releaseNotes,
      releaseDate: update.releaseDate,
    });
    // A cancel may arrive while the record is being written. Without the removal, the cancelled
    // download would be remembered over restarts.
    if (signal.aborted) {
      await pending.clear();
      return;
    }
    void telemetry.capture("app_update_download_finished", { ...outcome(), artifact_bytes: artifactBytes });
    this.#show({ status: "downloaded", ...update });
  }
}

/**
 * Rounds down to a quarter: 60 / 25 is 2.4, which gives index 2 and "50", and 99 gives "75". No
 * progress yet counts as 0, and a negative number finds no entry and becomes "0".
 */
function percentBucket(percent = 0): "0" | "25" | "50" | "75" | "100" {
  if (percent >= 100) return "100";
  return (["0", "25", "50", "75"] as const)[Math.floor(percent / 25)] ?? "0";
}
