/*
 * Drives the queue by hand: each run is recorded with the means to report, end or fail it, so a
 * test decides when a slot becomes free and then compares the list of states. The first test
 * follows several files through removal, a lost connection, another try and disposal. The second
 * checks that a file that can't be read fails for good.
 */
import { expect, test, vi } from "vitest";
import { ConnectionError } from "../connection-error";
import { UnreadableFileError } from "./require-readable";
import { type RunUpload, UploadQueue } from "./upload-queue";

interface Run {
  readonly name: string;
  readonly report: Parameters<RunUpload>[1];
  readonly signal: AbortSignal;
  readonly end: (url: string) => void;
  readonly fail: (error: Error) => void;
}

const filesOf = (...names: readonly string[]) => names.map((name) => new File([], name));
/** Lets what has ended make room for the next ones. */
const settle = () => new Promise((resolve) => setTimeout(resolve));

test("files are uploaded in turn, once each, until they are removed or tried again", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const runs: Run[] = [];
  let reconnect = () => {};
  const queue = new UploadQueue(
    ({ name }, report, signal) =>
      new Promise((end, fail) => {
        // An aborted run has to settle, or its slot would stay taken and the next file would never
        // begin.
        signal.addEventListener("abort", () => fail(new Error("aborted")));
        runs.push({ name, report, signal, end, fail });
      }),
    { atOnce: 2, reconnect: () => new Promise<void>((resolve) => (reconnect = resolve)) },
  );
  const seen = () =>
    [...queue.uploads.values()].map(({ file, state }) =>
      [file.name, state.kind, ...("percent" in state ? [state.percent] : [])].join(" "),
    );
  const idOf = (place: number) => [...queue.uploads.keys()][place]!;

  queue.addInterrupted(filesOf("old"));
  queue.add(filesOf("a", "b", "c", "c"));
  runs[0]!.report({ kind: "uploading", percent: 50 });
  expect(seen()).toEqual(["old failed", "a uploading 50", "b uploading 0", "c waiting", "c waiting"]);

  // One that waits never begins; one that leaves its place says nothing more.
  queue.remove([idOf(3), idOf(1)]);
  runs[0]!.report({ kind: "uploading", percent: 60 });
  await settle();
  // Removing "a" frees its slot. The first "c" was removed while it waited, so its turn passes
  // without a run, and the second "c" begins.
  expect([runs[0]!.signal.aborted, seen()]).toEqual([true, ["old failed", "b uploading 0", "c uploading 0"]]);

  // The file itself can still be read, so "b" goes back to waiting and keeps its slot until
  // `reconnect` resolves.
  runs[1]!.fail(new ConnectionError("offline"));
  runs[2]!.fail(new Error("refused"));
  await expect.poll(seen).toEqual(["old failed", "b waiting", "c failed"]);
  reconnect();
  await settle();
  // Only the slot that "c" gave up is free: "old" takes it, and "c" waits until "b" is done.
  queue.retryFailed();
  runs[3]!.end("https://files.test/b");
  await settle();
  expect(seen()).toEqual(["old uploading 0", "b done", "c uploading 0"]);
  expect(runs.map(({ name }) => name)).toEqual(["a", "b", "c", "b", "old", "c"]);

  queue.dispose();
  // Disposal aborts just the two runs still going, "old" and the second try of "c". The first
  // entry is true since the removal of "a".
  expect(runs.map(({ signal }) => signal.aborted)).toEqual([true, false, false, false, true, true]);
  await settle();
});

test("a file that was deleted since it was chosen fails, and waits for no connection", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const file = new File(["a"], "gone");
  vi.spyOn(file, "slice").mockImplementation(() => {
    throw new DOMException("A requested file could not be found", "NotFoundError");
  });
  const cutOff = () => Promise.reject(new ConnectionError("Failed to fetch"));
  // This never resolves, so a queue that waited for the connection would stay at "waiting" and
  // never show the failure.
  const queue = new UploadQueue(cutOff, { reconnect: () => new Promise(() => {}) });
  queue.add([file]);
  const error = expect.any(UnreadableFileError);
  await expect.poll(() => [...queue.uploads.values()][0]!.state).toEqual({ kind: "failed", error });
  queue.dispose();
});
