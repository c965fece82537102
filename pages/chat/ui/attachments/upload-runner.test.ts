/*
 * Drives the runner with a fake run that records its calls and never reports by itself, so the
 * test decides when each upload makes progress.
 */
import { expect, test } from "vitest";
import { createUpload, type UploadState, uploadStart } from "./upload";
import { UploadRunner } from "./upload-runner";

test("each file is uploaded once, until it leaves the list or is tried again", () => {
  const runs: { name: string; report: (state: UploadState) => void; signal: AbortSignal }[] = [];
  const heard: [string, string][] = [];
  const runner = new UploadRunner(
    (id, state) => heard.push([id, state.kind]),
    async ({ file }, report, signal) => void runs.push({ name: file.name, report, signal }),
  );
  const [first, second] = [createUpload(new File([], "image.png")), createUpload(new File([], "image.png"))];
  const failed = { ...first, state: { kind: "failed", message: "", isPaymentRequired: false } as const };

  runner.follow([first]);
  // The first upload is already running, so only the second begins, although both files share a
  // name: ids tell them apart.
  runner.follow([first, second]);
  expect(runs).toHaveLength(2);

  // Passing the failed state ends run 0. The start state then begins run 2 under the same id, so
  // the late report of run 0 must go unheard.
  runner.follow([failed, second]);
  runner.follow([{ ...failed, state: uploadStart }, second]);
  expect(runs).toHaveLength(3);
  runs[0]!.report({ kind: "done", url: "late" });
  runs[2]!.report({ kind: "done", url: "https://files.test/a" });
  expect(heard).toEqual([[first.id, "done"]]);

  runner.follow([first]);
  runner.dispose();
  expect(runs.map(({ signal }) => signal.aborted)).toEqual([true, true, true]);
});
