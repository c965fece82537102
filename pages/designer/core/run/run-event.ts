import type { Dispose } from "#/base/lifetime";
import {
  anythingOf,
  kindReader,
  listReader,
  needed,
  numberOf,
  otherwise,
  type Read,
  recordOf,
  recordReader,
  textOf,
} from "#/base/read-fields";
import { readPreview } from "#/pages/client/records/part";

const common = {
  session_id: otherwise(textOf, ""),
  job_id: otherwise(textOf, ""),
  /** Where something runs: the innermost entry is the last. */
  stacks: listReader(recordReader({ flow: needed(textOf), node_id: needed(textOf), flow_job_id: textOf })),
};
const nodeIds = otherwise(listReader(textOf), []);
const ofFlow = { flow_path: needed(textOf), ...common };
const started = { block_path: textOf, ...common };
const finished = { ...started, error: anythingOf, result: recordOf };
const output = { handle: needed(textOf), output: anythingOf, ...common };

/** What the flow engine tells while it runs. Types that nobody here reads are left out. */
export type RunEvent = Read<typeof readRunEvent>;
export const readRunEvent = kindReader("type", {
  SessionFinished: common,
  FlowStarted: ofFlow,
  FlowFinished: ofFlow,
  SlotflowStarted: started,
  SubflowBlockStarted: started,
  BlockStarted: started,
  SlotflowFinished: finished,
  SubflowBlockFinished: finished,
  BlockFinished: finished,
  FlowNodesWillRun: { ...ofFlow, start_nodes: nodeIds, mid_nodes: nodeIds, end_nodes: nodeIds },
  BlockProgress: { progress: needed(numberOf), ...common },
  BlockPreview: { node_id: textOf, payload: readPreview, ...common },
  BlockOutput: output,
  SubflowBlockOutput: output,
  BlockOutputs: { outputs: needed(recordOf), ...common },
});

/** An event as it is stored. What a block has told of itself can be anything. */
export interface RunRecord {
  readonly id: string;
  readonly event: unknown;
}

/** Brings the events of runs, where there is an engine on this machine. */
export interface RunEvents {
  subscribe(listener: (record: RunRecord) => void): Dispose;
  /** The records of the last run of a manifest, in their order. */
  lastRun(manifestPath: string): Promise<readonly RunRecord[]>;
  /** Whether a flow is run again in part: then the results of its other nodes stay. */
  isRerun(manifestPath: string): boolean;
}
