/*
 * Drives `AppletRun` through starting, failing, being refused and being taken up again, with a
 * fake service in place of the cloud. `openRun` records the followed tasks and hands out `tell`,
 * with which a test plays the answers of the service one by one. The last test checks by itself
 * how the words of a task's status are read.
 */
import { expect, onTestFinished, test } from "vitest";
import type { CloudTaskRecord, CloudTaskResult } from "#/pages/client/cloud-tasks";
import { AppletRun } from "./applet-run";
import { runStatusOf } from "./run-status";

/**
 * Taken once and also passed to `resume`, so the ages in the cases are exact.
 */
const now = Date.now();
const hour = 3600_000;

/** A run whose task the test leads through its course. */
function openRun(createTask = async () => "task") {
  const followed: string[] = [];
  // Set only once `followTask` is called. The functions returned below look them up when they are
  // used, so a test can take them out beforehand but must wait for the task before calling them.
  let tell!: (result: CloudTaskResult) => void;
  let lose!: (error: Error) => void;
  const run = new AppletRun("applet", {
    createTask,
    followTask: (taskId, options) => {
      followed.push(taskId);
      return new Promise((resolve, reject) => {
        lose = reject;
        tell = (result) => {
          // As with the real service, every answer is passed on, but the promise settles only with
          // one that isn't unfinished. "queuing" therefore leaves the run going.
          options?.onAnswer?.(result);
          if (!options?.isUnfinished?.(result)) resolve(result);
        };
      });
    },
  });
  onTestFinished(() => run.dispose());
  return {
    run,
    followed,
    tell: (result: CloudTaskResult) => tell(result),
    lose: (error: Error) => lose(error),
  };
}

const inputs = async () => ({});

test("a second click begins no second run, and one that has failed can run again", async () => {
  const { run, followed, tell } = openRun();
  const first = run.start(inputs);
  // The first start is still under way, so this one returns without a task of its own.
  await run.start(inputs);
  await expect.poll(() => followed).toEqual(["task"]);
  tell({ status: "queuing" });
  expect(run.state$.peek().kind).toBe("running");
  tell({ status: "failed", error: "Too dark" });
  await first;
  expect(run.state$.peek()).toMatchObject({ kind: "failed", task: { error: "Too dark" } });
  // Not awaited, because nobody ends this second task and the promise would stay open.
  void run.start(inputs);
  await expect.poll(() => followed).toHaveLength(2);
});

test.each<[string, () => ReturnType<typeof openRun>]>([
  ["can't be made", () => openRun(async () => Promise.reject(new Error("No credits")))],
  ["gets no id", () => openRun(async () => "")],
])("a run whose task %s has failed", async (_, open) => {
  const { run, followed } = open();
  await run.start(inputs);
  expect(run.state$.peek().kind).toBe("refused");
  // A refusal comes before there is a task, so nothing may be followed; an empty id counts as
  // none.
  expect(followed).toEqual([]);
});

// The cases lie on both sides of two limits: a running task is still taken up after 25 hours but
// not after 49, and a finished one after 1 hour but not after 25.
test.each<[string, Partial<CloudTaskRecord>, string, boolean]>([
  ["runs", { status: "running", startTime: now - 25 * hour }, "running", true],
  ["has run for too long", { status: "running", startTime: now - 49 * hour }, "idle", false],
  ["ended an hour ago", { status: "success", endTime: now - hour }, "success", true],
  ["ended the day before yesterday", { status: "success", endTime: now - 25 * hour }, "idle", false],
])("of a task from before that %s", async (_, task, kind, isFollowed) => {
  const { run, followed, tell } = openRun();
  // Made 60 hours ago in every case, so the outcome has to come from the start or the end and not
  // from the creation.
  const record = {
    taskID: "old",
    workloadID: "applet",
    createdAt: now - 60 * hour,
    schedulerPayload: { inputValues: {} },
  };
  void run.resume({ ...record, status: "queuing", ...task }, now);
  // Checked without waiting, so `resume` has to begin following before it first awaits anything.
  expect(followed).toEqual(isFollowed ? ["old"] : []);
  const known = { status: task.status!, resultData: "tea" };
  // A task that has already succeeded is followed too, as its result comes with the answer and not
  // with the record.
  if (isFollowed) tell(known);
  await expect.poll(() => run.state$.peek()).toMatchObject({ kind, ...(isFollowed && { task: known }) });
});

test.each([
  ["pending", "running"],
  ["QUEUING", "running"],
  ["scheduled", "running"],
  ["error", "failed"],
  ["cancelled", "idle"],
])("a task that is %s leaves the applet %s", (status, expected) => {
  // Capital letters make no difference for "QUEUING", and a cancelled task leaves the applet idle
  // rather than failed.
  expect(runStatusOf({ status })).toBe(expected);
});
