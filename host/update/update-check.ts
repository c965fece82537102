/*
 * Asks the feed for a release, shows the answer, and asks again while the files of a release are
 * missing. findRelease() shows nothing and throws its failure on, so its caller decides what the
 * user sees. showRelease() lets the record of the pending download decide between "available" and
 * "downloaded".
 */
import { errorMessageOf } from "#/base/error-message";
import type { Sleep } from "#/base/sleep";
import type { TelemetryProperties } from "#/contracts/host/telemetry-events";
import { bucketDuration } from "../telemetry/bucket-duration";
import type { UpdateContext } from "./update-context";
import { isMissingAsset, updateErrorCategory } from "./update-errors";
import type { Release } from "./updater";

type Trigger = TelemetryProperties<"app_update_check_started">["trigger"];

/**
 * With the pause below, the looks begin about one, two and three minutes after the call, plus the
 * time that the checks take.
 */
const retries = 3;
const retryPauseMs = 60_000;

/** Asks the feed for a newer version, and reports how that went. */
export async function findRelease(context: UpdateContext, trigger: Trigger): Promise<Release | undefined> {
  const { telemetry, now, loadUpdater } = context;
  const startedAt = now();
  // A function, so that the duration is taken when the outcome is known.
  const measured = () => ({ trigger, duration_ms: bucketDuration(now() - startedAt) });
  void telemetry.capture("app_update_check_started", { trigger });
  try {
    const release = await (await loadUpdater()).check();
    const blockmapBytes = release?.blockmapBytes ?? 0;
    void telemetry.capture("app_update_check_finished", {
      ...measured(),
      update_available: !!release,
      target_version: release?.update.version ?? "",
      artifact_bytes: release?.artifactBytes ?? 0,
      blockmap_bytes: blockmapBytes,
      differential_candidate: blockmapBytes > 0,
    });
    return release;
  } catch (error) {
    const error_category = updateErrorCategory(error);
    void telemetry.capture("app_update_check_failed", { ...measured(), error_category });
    throw error;
  }
}

/** Shows what the feed offers, as downloaded if it is. */
export async function showRelease(
  { pending, show }: UpdateContext,
  release: Release | undefined,
): Promise<void> {
  if (!release) {
    // Without a release, a remembered download is forgotten as well.
    await pending.clear();
    show({ status: "not-available" });
    return;
  }
  const { update } = release;
  const record = await pending.load();
  // A record of 2.0.0 counts for nothing when the feed offers 3.0.0.
  if (record?.targetVersion !== update.version) {
    show({ status: "available", ...update });
    return;
  }
  // Notes and date from the record win; the feed fills in only what is undefined there.
  const { releaseNotes = update.releaseNotes, releaseDate = update.releaseDate } = record;
  show({ status: "downloaded", version: update.version, releaseNotes, releaseDate });
}

/** Looks again whether the files of a release have arrived, some times or until the signal ends it. */
export async function awaitMissingAsset(
  context: UpdateContext,
  signal: AbortSignal,
  sleep: Sleep,
): Promise<void> {
  for (let attempt = 1; attempt <= retries; attempt++) {
    try {
      await sleep(retryPauseMs, signal);
      const release = await findRelease(context, "missing_asset_retry");
      // One answer ends the retries, even when it offers nothing. The signal may have fired during
      // the check, and then the answer isn't shown.
      if (release && !signal.aborted) await showRelease(context, release);
      return;
    } catch (error) {
      if (signal.aborted) return;
      const message = errorMessageOf(error);
      // Only missing files are worth another look. Other failures are logged, but neither shown
      // nor thrown.
      if (!isMissingAsset(error)) {
        console.error("[Updater] Retry check for update failed:", message);
        return;
      }
      console.warn(`[Updater] Retry ${attempt}/${retries} still 404:`, message);
    }
  }
}
