import type { Dispose } from "#/base/lifetime";
import type { PreviewPayload } from "#/pages/client/records/part";

/** Where something runs: the innermost entry is the last. */
interface StackEntry {
  readonly flow: string;
  readonly node_id: string;
  readonly flow_job_id?: string;
}

interface Common {
  readonly session_id: string;
  readonly job_id: string;
  readonly stacks?: readonly StackEntry[];
}

type Fields = Readonly<Record<string, unknown>>;

/** What the flow engine tells while it runs. Types that nobody here reads are left out. */
export type RunEvent = Common &
  (
    | { readonly type: "SessionFinished" }
    | { readonly type: "FlowStarted" | "FlowFinished"; readonly flow_path: string }
    | {
        readonly type: "SlotflowStarted" | "SubflowBlockStarted" | "BlockStarted";
        readonly block_path?: string;
      }
    | {
        readonly type: "SlotflowFinished" | "SubflowBlockFinished" | "BlockFinished";
        readonly block_path?: string;
        readonly error?: unknown;
        readonly result?: Fields;
      }
    | {
        readonly type: "FlowNodesWillRun";
        readonly flow_path: string;
        readonly start_nodes: readonly string[];
        readonly mid_nodes: readonly string[];
        readonly end_nodes: readonly string[];
      }
    | { readonly type: "BlockProgress"; readonly progress: number }
    | { readonly type: "BlockPreview"; readonly node_id?: string; readonly payload?: PreviewPayload }
    | {
        readonly type: "BlockOutput" | "SubflowBlockOutput";
        readonly handle: string;
        readonly output: unknown;
      }
    | { readonly type: "BlockOutputs"; readonly outputs: Fields }
  );

/** An event as it is stored. */
export interface RunRecord {
  readonly id: string;
  readonly event: RunEvent;
}

/** Brings the events of runs, where there is an engine on this machine. */
export interface RunEvents {
  subscribe(listener: (record: RunRecord) => void): Dispose;
  /** The records of the last run of a manifest, in their order. */
  lastRun(manifestPath: string): Promise<readonly RunRecord[]>;
  /** Whether a flow is run again in part: then the results of its other nodes stay. */
  isRerun(manifestPath: string): boolean;
}
