/** How far a node has come in the run that is shown. @public */
export type NodeRunStatus = "idle" | "running" | "waiting" | "success" | "error";

/** Whether a flow runs. @public */
export type FlowRunStatus = "idle" | "running";
