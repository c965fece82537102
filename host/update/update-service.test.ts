/*
 * Drives the update service from outside, with a played updater, a fake shell, and time, pauses
 * and telemetry held in plain variables. Each test gets all of them anew over an empty temporary
 * folder, so the files in it come from the service or from the test itself. A test sets
 * updater.feed, calls the service, ends a download with updater.finish(), and then compares
 * statuses, events and files. The last two tests check plain functions: the address of the feed
 * and the category of an error.
 */
import { EventEmitter } from "node:events";
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import type { AppUpdater } from "electron-updater";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ConnectionServer } from "#/channel/connection-server";
import { MemoryServerAdapter } from "#/channel/memory-transport";
import type { UpdateStatus } from "#/contracts/host/updates";
import { FakeShell } from "../shell/fake";
import { updateErrorCategory } from "./update-errors";
import { UpdateService } from "./update-service";
import { updateFeedURL } from "./updater";

/** An updater whose feed and downloads the test plays. */
class PlayedUpdater extends EventEmitter {
  /** The version in the feed, or what goes wrong there. */
  feed: string | Error | undefined;
  /**
   * These three count calls, which shows whether the service has shared, skipped or repeated one.
   */
  checks = 0;
  downloads = 0;
  quits = 0;
  /**
   * Replaced by each download with what ends it; does nothing before the first.
   */
  finish = () => {};

  setFeedURL(): void {}

  async checkForUpdates() {
    this.checks++;
    if (this.feed instanceof Error) throw this.feed;
    // The two notes come out joined as "One\n\nTwo", and without a date none appears in statuses
    // or records. The token's cancel() does nothing, so a cancelled download can still arrive.
    return {
      isUpdateAvailable: !!this.feed,
      updateInfo: {
        version: this.feed,
        releaseNotes: [{ note: "One" }, { note: "Two" }],
        files: [{ size: 10 }],
      },
      cancellationToken: { cancel() {} },
    };
  }

  downloadUpdate(): Promise<void> {
    this.downloads++;
    return new Promise((resolve) => (this.finish = resolve));
  }

  /**
   * Ends nothing, so the service's promise stays open until the test emits an "error".
   */
  quitAndInstall(): void {
    this.quits++;
  }
}

/**
 * Counts as a missing asset because it has "404" together with a word such as "download" or
 * "status".
 */
const gone = new Error("Cannot download, status 404: Not Found");
const nothingToInstall = "No downloaded update is ready to install.";

let folder: string;
let shell: FakeShell;
let updater: PlayedUpdater;
let server: ConnectionServer;
let service: UpdateService;
let statuses: UpdateStatus[];
let events: [name: string, properties: object][];
/** The pauses that the service makes, each with what ends it. */
let pauses: [ms: number, end: () => void][];
/**
 * In milliseconds. Moves only when a test moves it, so durations and times in files are exact.
 */
let time: number;

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), "updates-"));
  shell = new FakeShell({ userDataPath: folder });
  updater = new PlayedUpdater();
  [statuses, events, pauses, time] = [[], [], [], 1_000_000];
  server = new ConnectionServer(new MemoryServerAdapter());
  service = new UpdateService({
    shell,
    releaseURL: "https://maker.test",
    telemetry: { capture: async (name, properties) => void events.push([name, properties]) },
    loadUpdater: async () => updater as unknown as AppUpdater,
    now: () => time,
    // Ignores the signal: a pause that the service has given up still waits here until the test
    // ends it.
    sleep: (ms) => new Promise((resolve) => pauses.push([ms, resolve])),
  });
  server.registerService(service);
  service.serverEvents.on("statusChanged", (status) => statuses.push(status));
  for (const level of ["warn", "error"] as const) vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => {
  server.dispose();
  shell.dispose();
  rmSync(folder, { recursive: true });
});

const fileOf = (name: string) => path.join(folder, name);
const pendingFile = () => fileOf("pending-downloaded-update.json");
const attemptFile = () => fileOf("update-apply-attempt.json");
/**
 * Has to run before the service first loads the record, which it then keeps in memory.
 */
const remember = (record: object) => writeFileSync(pendingFile(), JSON.stringify(record));
const names = () => statuses.map(({ status }) => status);

/** Begins a download and answers once the updater is at it. */
async function beginDownload(version: string): Promise<{ readonly finished: Promise<void> }> {
  updater.feed = version;
  const count = updater.downloads;
  const finished = service.downloadUpdate();
  await vi.waitFor(() => expect(updater.downloads).toBe(count + 1));
  // Wrapped in an object because an async function that returned the promise itself would settle
  // only with it. The test would then wait for a download that it has yet to finish.
  return { finished };
}

test("a program that runs from a checkout looks for nothing", async () => {
  shell.app.packaged = false;
  updater.feed = "2.0.0";
  // The target equals the running version 1.0.0, so reading this mark would report a success. The
  // empty list of events shows that nothing is reported.
  writeFileSync(attemptFile(), '{"fromVersion":"0.9.0","targetVersion":"1.0.0","restartRequestedAt":1}');
  expect(await service.checkForUpdate()).toEqual({ hasUpdate: false });
  await service.downloadUpdate();
  await service.quitAndInstall();
  await service.restoreApplyOutcome();
  expect([names(), updater.checks, events]).toEqual([["checking", "not-available"], 0, []]);
});

test("callers share a check, and a version that is on the disk counts as downloaded", async () => {
  updater.feed = "2.0.0";
  const [one, other] = await Promise.all([service.checkForUpdate(), service.checkForUpdate()]);
  expect([updater.checks, one]).toEqual([1, other]);
  expect(one).toEqual({ hasUpdate: true, version: "2.0.0", releaseNotes: "One\n\nTwo" });

  const { finished } = await beginDownload("2.0.0");
  updater.finish();
  await finished;
  // Adds neither a status nor a download, since the version is already there: the list below has a
  // single "downloading".
  await service.downloadUpdate();
  await service.checkForUpdate();
  const found = ["checking", "available", "downloading", "downloaded", "checking", "downloaded"];
  expect([names(), updater.downloads]).toEqual([found, 1]);
  // A feed without a version also takes back the download that is on the disk.
  updater.feed = undefined;
  await service.checkForUpdate();
  expect([names().at(-1), existsSync(pendingFile())]).toEqual(["not-available", false]);
});

test("what the last run has downloaded stays on offer when the feed can't be reached", async () => {
  // Uses the older name "version", which is read as the target version.
  remember({ status: "downloaded", version: "2.0.0" });
  updater.feed = new Error("getaddrinfo ENOTFOUND maker.test");
  await expect(service.checkForUpdate("app_start")).rejects.toThrow("ENOTFOUND");
  expect(statuses.at(-1)).toEqual({ status: "downloaded", version: "2.0.0" });
});

test("a failure shows only to who has asked for an update", async () => {
  updater.feed = new Error("getaddrinfo ENOTFOUND maker.test");
  // The attempts below are awaited one after the other, so the last status belongs to the one that
  // has just failed.
  const statusAfter = async (attempt: Promise<unknown>) => {
    await expect(attempt).rejects.toThrow("ENOTFOUND");
    return statuses.at(-1)!.status;
  };
  expect([
    await statusAfter(service.checkForUpdate("app_start")),
    await statusAfter(service.downloadUpdate("app_start")),
    await statusAfter(service.checkForUpdate()),
    await statusAfter(service.downloadUpdate()),
  ]).toEqual(["idle", "idle", "error", "error"]);
});

test("what a cancelled download still tells reaches nobody", async () => {
  const { finished } = await beginDownload("2.0.0");
  updater.emit("download-progress", { percent: 60, bytesPerSecond: 1, total: 10, transferred: 6 });
  await service.cancelDownload();
  updater.emit("download-progress", { percent: 100, bytesPerSecond: 1, total: 10, transferred: 10 });
  // The played download arrives in spite of the cancel, and must leave neither a status nor a
  // record.
  updater.finish();
  await finished;
  // The second "downloading" is the progress of 60 percent; that of 100 came after the cancel and
  // is missing.
  expect(names()).toEqual(["downloading", "downloading", "idle"]);
  expect(existsSync(pendingFile())).toBe(false);
  const cancelled = { target_version: "2.0.0", percent_bucket: "50", downloaded_bytes: 6 };
  // The first event is the start of the download. 60 percent falls into the bucket "50", and no
  // finish is reported.
  expect(events.slice(1)).toEqual([["app_update_download_cancelled", cancelled]]);
});

test("a download counts even when no record of it can be kept", async () => {
  const { finished } = await beginDownload("2.0.0");
  rmSync(folder, { recursive: true });
  // A plain file in place of the folder makes every write into it fail.
  writeFileSync(folder, "no folder");
  updater.finish();
  await finished;
  expect(names()).toEqual(["downloading", "downloaded"]);
  // Not awaited, since it settles only on a failure. It gets as far as quitting without a record
  // because the updater itself still has the download.
  void service.quitAndInstall();
  await vi.waitFor(() => expect(updater.quits).toBe(1));
});

test("missing files are looked for three times, a minute apart, until the user looks himself", async () => {
  updater.feed = gone;
  const passPauses = async (count: number) => {
    for (let passed = 0; passed < count; passed++) {
      // Expects exactly one open pause, so retries that ran side by side would fail here.
      await vi.waitFor(() => expect(pauses).toHaveLength(1));
      const [ms, end] = pauses.pop()!;
      expect(ms).toBe(60_000);
      end();
    }
  };
  await service.checkForUpdate();
  await passPauses(3);
  // Four failures: the first check and three retries.
  await vi.waitFor(() =>
    expect(events.filter(([name]) => name === "app_update_check_failed")).toHaveLength(4),
  );
  // Failed retries show nothing, and no fourth pause is waiting.
  expect([names(), pauses]).toEqual([["checking", "not-available"], []]);

  await service.checkForUpdate();
  // Has "404" but none of the words that must go with it, so it counts as an ordinary failure and
  // is shown.
  updater.feed = new Error("The feed is upside down: 404");
  await expect(service.checkForUpdate()).rejects.toThrow("upside down");
  updater.feed = "2.0.0";
  // This pause belongs to the check before the failed one. Its retry still asks the feed and finds
  // 2.0.0, but the later check has ended it, so "error" stays the last status.
  await passPauses(1);
  await vi.waitFor(() => expect(events.at(-1)![0]).toBe("app_update_check_finished"));
  expect(names().at(-1)).toBe("error");
});

test.each([
  [undefined, { status: "not-available" }],
  ["3.0.0", { status: "available", version: "3.0.0" }],
])("an update that the feed has replaced by %s can't be installed any more", async (feed, status) => {
  remember({ status: "downloaded", version: "2.0.0" });
  expect((await service.getUpdateState()).status).toEqual({ status: "downloaded", version: "2.0.0" });
  updater.feed = feed;
  // The updater has downloaded nothing in this run, so the service asks the feed again and no
  // longer finds 2.0.0 there.
  await expect(service.quitAndInstall()).rejects.toThrow(nothingToInstall);
  expect(statuses.at(-1)).toMatchObject(status);
  expect([existsSync(pendingFile()), updater.quits]).toEqual([false, 0]);
  // The record is gone by now, so this fails before the feed is asked.
  await expect(service.quitAndInstall()).rejects.toThrow(nothingToInstall);
});

test("an installation begins once, tells the next start of itself, and can be tried again when it fails", async () => {
  const { finished } = await beginDownload("2.0.0");
  updater.finish();
  await finished;
  time += 600_000;
  // Kept without awaiting it, because it settles only when the installation fails.
  const first = service.quitAndInstall();
  // Returns while the first call is still open, and doesn't quit a second time.
  await service.quitAndInstall();
  await vi.waitFor(() => expect(updater.quits).toBe(1));
  const versions = { from_version: "1.0.0", target_version: "2.0.0" };
  // The download was recorded at 1,000,000 and the restart is asked for at 1,600,000, which makes
  // 600,000.
  const requested = { ...versions, pending_restart_duration_ms: 600_000 };
  expect(events.at(-1)).toEqual(["app_update_restart_requested", requested]);
  expect(readFileSync(attemptFile(), "utf8")).toBe(
    '{"fromVersion":"1.0.0","targetVersion":"2.0.0","restartRequestedAt":1600000}',
  );
  expect(readFileSync(pendingFile(), "utf8")).toMatch(
    /^\{"status":"downloaded","attempt_id":"[\w-]{36}","from_version":"1.0.0","target_version":"2.0.0","downloaded_at":1000000,"restart_requested_at":1600000,"releaseNotes":"One\\n\\nTwo"\}\n$/,
  );
  // Stands for an installer that fails after it was told to quit. The first call then rejects,
  // which makes room for another.
  updater.emit("error", new Error("The signature is wrong"));
  await expect(first).rejects.toThrow("signature");
  expect(statuses.at(-1)).toEqual({ status: "error", error: "The signature is wrong" });
  void service.quitAndInstall();
  await vi.waitFor(() => expect(updater.quits).toBe(2));

  // The old version starts again.
  await service.restoreApplyOutcome();
  // The shell still reports 1.0.0 while the mark names 2.0.0 as its target.
  expect(events.at(-1)).toEqual([
    "app_update_apply_failed",
    { ...versions, error_category: "version_not_changed" },
  ]);
  expect(existsSync(attemptFile())).toBe(false);
  writeFileSync(attemptFile(), '{"fromVersion":"1","targetVersion":"2","restartRequestedAt":"now"}');
  await service.restoreApplyOutcome();
  // A mark with a time of the wrong type is read as none, so nothing is reported and the file
  // stays.
  expect(existsSync(attemptFile())).toBe(true);
});

test("updates come over https, or from this machine", () => {
  const allowed = ["https://maker.test", "http://127.0.0.1:8", "http://localhost:8", "http://[::1]:8"];
  for (const releaseURL of allowed) {
    const url = `${releaseURL}/release/apps/zavik-ai/win32/x64`;
    expect(updateFeedURL(releaseURL, "win32", "x64")).toBe(url);
  }
  // The second address only begins like one of this machine; its host is a name under maker.test.
  for (const releaseURL of ["http://maker.test", "http://127.0.0.1.maker.test", "file:///updates"]) {
    expect(() => updateFeedURL(releaseURL, "win32", "x64")).toThrow("https only");
  }
});

test.each([
  ["getaddrinfo ENOTFOUND maker.test", "network"],
  ["HttpError: 404 Not Found", "missing_asset_404"],
  ["Request timed out", "timeout"],
  ["sha512 checksum mismatch", "checksum"],
  ["not signed by the application owner", "signature"],
  ["cancelled", "cancelled"],
  ["disk full", "unknown"],
])("%s is reported as %s", (message, category) => {
  // The first pattern that fits decides. "ENOTFOUND" has no space, so it misses "not found" and
  // gets as far as "network", while "disk full" fits none and becomes "unknown".
  expect(updateErrorCategory(new Error(message))).toBe(category);
});
