import type { CloudTaskInput, CloudTaskRecord } from "#/contracts/cloud-tasks";

/** What was decided when the task was made. How it stands follows from the time: nothing runs, and no restart disturbs it. */
export interface CloudTask {
  readonly taskID: string;
  readonly type: CloudTaskInput["type"];
  readonly workloadID: string;
  readonly manifest?: string;
  readonly inputValues: Record<string, unknown>;
  /** Milliseconds since the epoch, like all times. */
  readonly createdAt: number;
  /** When it begins to run; open while the user's queue is paused. */
  readonly startsAt?: number;
  readonly runsFor: number;
  /** The text with which it fails. */
  readonly failure?: string;
  readonly resultData: unknown;
}

/** The task as it stands at a moment. */
export function recordOf(task: CloudTask, now: number): CloudTaskRecord {
  const {
    taskID,
    workloadID,
    createdAt,
    manifest,
    inputValues,
    startsAt = Infinity,
    runsFor,
    failure,
  } = task;
  const record = { taskID, workloadID, createdAt, schedulerPayload: { manifest, inputValues } };
  const untilStart = startsAt - now;
  if (untilStart > 0) {
    const status = untilStart > 1000 ? "queuing" : untilStart > 500 ? "scheduling" : "scheduled";
    return { ...record, status, progress: 0 };
  }
  const endTime = startsAt + runsFor;
  if (now < endTime) {
    const progress = Math.floor((100 * -untilStart) / runsFor);
    return { ...record, status: "running", progress, startTime: startsAt };
  }
  const ended = { ...record, startTime: startsAt, endTime };
  return failure === undefined
    ? { ...ended, status: "success", progress: 100, resultData: task.resultData }
    : { ...ended, status: "failed", error: failure, failedMessage: failure };
}
