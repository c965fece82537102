/*
 * Takes the updater through whole lives of the program. Each start puts a fake shell and a
 * NodeUpdater under the real host, and calls go through the shell's channel as requests to the
 * update service. The tests read the replies, the statuses sent over the channel and the events
 * that have reached the cloud. Lives that share a data folder show what a download leaves for the
 * next start.
 */
import { afterEach, expect, test, vi } from "vitest";
import { resultOf } from "#/channel/error-transport";
import type { Reply } from "#/channel/frames";
import { ipcChannel, type IpcRequest } from "#/channel/ipc-protocol";
import { temporaryFolder, type TestCloud } from "#/cloud/test-cloud";
import { type UpdateStatus, updateServiceId } from "#/contracts/host/updates";
import { FakeShell } from "#/host/shell/fake";
import { startHost } from "#/host/start-host";
import { NodeUpdater } from "./node-updater";
import { startTestCloud } from "./open-app";

afterEach(() => {
  // A test that fails while its timers are fake would otherwise hand them on to the next one, and
  // the silenced console too.
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** The names of the events that programs have sent to the cloud. */
async function reported(cloud: TestCloud): Promise<string[]> {
  const events = (await (await fetch(cloud.settings.telemetry!.url)).json()) as { event: string }[];
  return events.map(({ event }) => event);
}

/**
 * Starts one life of the program. The version is what the program takes itself for, so the same
 * folder with a higher version plays the start after an installation.
 */
async function start(cloud: TestCloud, userDataPath: string, version: string) {
  const shell = new FakeShell({ userDataPath, version });
  const updater = new NodeUpdater(shell);
  await startHost(shell, {
    bridgeScript: "",
    settings: cloud.settings,
    isDevelopment: false,
    loadUpdater: async () => updater,
  });
  const windowId = shell.windows()[0]!.id;
  return {
    shell,
    updater,
    async call(method: string) {
      const request: IpcRequest = { kind: "method", serviceName: updateServiceId, method, args: [] };
      // A reply that carries an error becomes a rejection here, which the test of the broken
      // download relies on.
      return resultOf((await shell.channel.request(ipcChannel, request, { windowId })) as Reply, "");
    },
    /** Ends when nothing is written any more. */
    async quit() {
      shell.app.quit();
      shell.dispose();
      await expect.poll(() => reported(cloud)).toContain("app_quit");
    },
    // Gives the statuses in the order they were sent, without the messages of other services.
    statuses: () =>
      shell.channel.sent
        .filter(({ values }) => values[0] === updateServiceId)
        .map(({ values }) => (values[1] as { data: UpdateStatus }).data),
  };
}

test("an update is found, downloaded, installed after a restart and reported at the next start", async () => {
  const cloud = await startTestCloud();
  const userData = temporaryFolder();
  const first = await start(cloud, userData, "1.0.0");
  expect(await first.call("checkForUpdate")).toEqual({ hasUpdate: false });
  await cloud.fault("release", { version: "2.0.0", notes: "Faster" });
  expect(await first.call("checkForUpdate")).toMatchObject({ hasUpdate: true, version: "2.0.0" });
  await first.call("downloadUpdate");
  const found = { version: "2.0.0", releaseNotes: "Faster" };
  // The number of steps in between depends on the pace, so they are left out: a status at 40
  // percent is dropped, while one at 100 or without any progress stays.
  const isHalfWay = (status: UpdateStatus) => "progress" in status && status.progress!.percent < 100;
  expect(first.statuses().filter((status) => !isHalfWay(status))).toMatchObject([
    { status: "checking" },
    { status: "not-available" },
    { status: "checking" },
    { status: "available", ...found },
    { status: "downloading" },
    { status: "downloading", progress: { percent: 100, total: 2_000_000 } },
    { status: "downloaded", ...found },
  ]);
  await first.quit();

  // The version is still 1.0.0, as the first life ended without installing. That the download is
  // known can only come from what was kept.
  const second = await start(cloud, userData, "1.0.0");
  expect(await second.call("getUpdateState")).toMatchObject({ status: { status: "downloaded", ...found } });
  // It is there already, so nothing but the feed is asked.
  await cloud.fault("answer", { path: "*.exe", times: 9, status: 500 });
  // The reply isn't awaited, because the call ends the program; what the updater has recorded
  // tells the outcome.
  void second.call("quitAndInstall");
  await expect.poll(() => second.updater.installed).toContain("ZAVIK AI 2.0.0");
  expect(second.shell.session.flushed).toEqual(["cookies", "storage"]);
  second.shell.dispose();

  // Only this start runs as 2.0.0, so it is the one that can report the update as applied, and the
  // finished download is no longer offered.
  const third = await start(cloud, userData, "2.0.0");
  expect(await third.call("getUpdateState")).toMatchObject({ status: { status: "idle" } });
  await third.quit();
  await expect.poll(() => reported(cloud)).toContain("app_update_apply_succeeded");
});

test("a download that is cancelled, broken or not there yet changes nothing, and the next one works", async () => {
  for (const level of ["warn", "error"] as const) vi.spyOn(console, level).mockImplementation(() => {});
  const cloud = await startTestCloud();
  const app = await start(cloud, temporaryFolder(), "1.0.0");
  const last = () => app.statuses().at(-1);
  await cloud.fault("release", { version: "2.0.0" });

  // The installer has 2,000,000 bytes, so at this speed it takes about 4 seconds, enough to cancel
  // it halfway.
  await cloud.fault("answer", { path: "*.exe", bytesPerSecond: 500_000 });
  // Kept without waiting, so that the cancel meets a running download. It is awaited further down,
  // where a rejection would fail the test: a cancel is no error.
  const slow = app.call("downloadUpdate");
  await expect.poll(last).toHaveProperty("progress");
  await app.call("cancelDownload");
  expect(last()).toEqual({ status: "idle" });

  // The answer looks like a success, so only the checksum can tell that the content is wrong.
  await cloud.fault("answer", { path: "*.exe", status: 200, body: "Something else" });
  await expect(app.call("downloadUpdate")).rejects.toThrow("sha512 checksum mismatch");
  expect(last()).toMatchObject({ status: "error", error: expect.stringContaining("checksum") });
  await slow;

  // An installer that isn't there yet counts as no update, not as an error, so this call resolves.
  await cloud.fault("answer", { path: "*.exe", status: 404 });
  await app.call("downloadUpdate");
  expect(last()).toEqual({ status: "not-available" });

  // Just the timeouts are faked, so requests and files go on in real time while the wait for the
  // next check is skipped.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  await cloud.fault("answer", { path: "*.yml", times: 2, status: 404 });
  expect(await app.call("checkForUpdate")).toEqual({ hasUpdate: false });
  // Each poll moves the clock on by a minute. Nobody calls checkForUpdate again, so the release
  // has to be found by a check of the program's own.
  const later = async () => {
    await vi.advanceTimersByTimeAsync(60_000);
    return last();
  };
  await expect.poll(later).toMatchObject({ status: "available", version: "2.0.0" });
  vi.useRealTimers();
  await app.call("downloadUpdate");
  expect(last()).toMatchObject({ status: "downloaded", version: "2.0.0" });
  await app.quit();
});
