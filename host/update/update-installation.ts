import { bucketDuration } from "../telemetry/bucket-duration";
import { showRelease } from "./update-check";
import type { UpdateContext } from "./update-context";
import { failUpdate } from "./update-errors";
import { ApplyAttemptFile } from "./update-records";
import type { Updater } from "./updater";

const nothingToInstall = "No downloaded update is ready to install.";

/** Puts a downloaded update in place, and finds out at the next start whether that has worked. */
export class UpdateInstallation {
  readonly #context: UpdateContext;
  readonly #attempt: ApplyAttemptFile;

  constructor(context: UpdateContext) {
    this.#context = context;
    this.#attempt = new ApplyAttemptFile(context.shell.app.userDataPath);
  }

  /** Quits the program. Settles only when there is a failure. */
  async start(): Promise<void> {
    const { loadUpdater, pending, telemetry, now } = this.#context;
    const updater = await loadUpdater();
    const stored = await pending.load();
    if (!stored && !updater.hasDownload) throw new Error(nothingToInstall);
    const record = stored && { ...stored, restartRequestedAt: now() };
    if (record) await pending.save(record);
    await this.#flushSession();
    if (record && !updater.hasDownload) await this.#downloadAgain(updater, record.targetVersion);
    if (record) {
      const { fromVersion, targetVersion, downloadedAt, restartRequestedAt } = record;
      void telemetry.capture("app_update_restart_requested", {
        from_version: fromVersion,
        target_version: targetVersion,
        pending_restart_duration_ms: downloadedAt > 0 ? bucketDuration(restartRequestedAt - downloadedAt) : 0,
      });
      await this.#attempt.write(record);
    }
    await updater
      .quitAndInstall()
      .catch((error: unknown) => failUpdate(this.#context, "Failed to install update", error));
  }

  /** Reports whether the installation that ended the last run has put its version in place. */
  async reportOutcome(): Promise<void> {
    const { shell, telemetry, now } = this.#context;
    const attempt = await this.#attempt.read();
    if (!attempt) return;
    const versions = { from_version: attempt.fromVersion, target_version: attempt.targetVersion };
    if (shell.app.version === attempt.targetVersion) {
      void telemetry.capture("app_update_apply_succeeded", {
        ...versions,
        pending_restart_duration_ms: bucketDuration(now() - attempt.restartRequestedAt),
      });
    } else {
      void telemetry.capture("app_update_apply_failed", {
        ...versions,
        error_category: "version_not_changed",
      });
    }
    await this.#attempt.clear();
  }

  /** The installer may end the program before it has written everything. */
  async #flushSession(): Promise<void> {
    const { session } = this.#context.shell;
    for (const flushed of await Promise.allSettled([session.flushCookies(), session.flushStorage()])) {
      if (flushed.status === "rejected") {
        console.warn("[Updater] Failed to flush session data before install:", flushed.reason);
      }
    }
  }

  /** After a restart the updater finds its file again by downloading it, which then takes a moment only. */
  async #downloadAgain(updater: Updater, version: string): Promise<void> {
    try {
      const release = await updater.check();
      if (release?.update.version === version) {
        await release.download();
        return;
      }
      // The feed has moved on, and with it what the user can install.
      await this.#context.pending.clear();
      await showRelease(this.#context, release);
    } catch (error) {
      failUpdate(this.#context, "Failed to prepare pending downloaded update for install", error);
    }
    throw new Error(nothingToInstall);
  }
}
