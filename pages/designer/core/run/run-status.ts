/** How far a node has come in the run that is shown. */
export type NodeRunStatus = "idle" | "running" | "waiting" | "success" | "error";

/** Whether a flow runs. */
export type FlowRunStatus = "idle" | "running";
