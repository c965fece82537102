import { z } from "zod";

const inputValues = z.record(z.string(), z.unknown()).default({});

/** What a new task runs: a saved applet, a block of one of the user's projects, or a block of a registry package. */
export const CloudTaskInput = z.discriminatedUnion("type", [
  z.object({ type: z.literal("applet"), appletID: z.string(), inputValues }),
  z.object({ type: z.literal("web_task"), projectID: z.string(), blockName: z.string(), inputValues }),
  z.object({
    type: z.literal("serverless"),
    packageName: z.string(),
    packageVersion: z.string(),
    blockName: z.string(),
    inputValues,
  }),
]);
export type CloudTaskInput = z.input<typeof CloudTaskInput>;

const CloudTaskStatus = z.enum(["queuing", "scheduling", "scheduled", "running", "success", "failed"]);

/** What became of a task. */
export const CloudTaskResult = z.object({
  status: CloudTaskStatus,
  /** From 0 to 100. */
  progress: z.number().optional(),
  /** By output of the block, once it has succeeded. */
  resultData: z.unknown().optional(),
  /** Once it has failed. */
  error: z.string().optional(),
});
export type CloudTaskResult = z.infer<typeof CloudTaskResult>;

/** Times are milliseconds since the epoch. A list of tasks doesn't tell what came of them. */
export const CloudTaskRecord = CloudTaskResult.extend({
  taskID: z.string(),
  /** What the task runs; of an applet's task the applet's id. */
  workloadID: z.string(),
  createdAt: z.number(),
  /** Empty until it begins, and until it ends. */
  startTime: z.number().nullish(),
  endTime: z.number().nullish(),
  failedMessage: z.string().optional(),
  schedulerPayload: z.object({
    /** The block, as "<package>::<block>". */
    manifest: z.string().optional(),
    inputValues: z.record(z.string(), z.unknown()),
  }),
});
export type CloudTaskRecord = z.infer<typeof CloudTaskRecord>;

export const CloudTaskPage = z.object({
  tasks: z.array(CloudTaskRecord),
  nextToken: z.string().optional(),
});
export type CloudTaskPage = z.infer<typeof CloudTaskPage>;

export const CloudTaskDashboard = z.object({
  /** Numbers of tasks, under any keys. */
  count: z.record(z.string(), z.number()),
  pause: z.object({ paused: z.boolean(), canResume: z.boolean() }),
});
export type CloudTaskDashboard = z.infer<typeof CloudTaskDashboard>;
