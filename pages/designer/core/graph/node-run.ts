import { cell, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { shallowEqual } from "#/base/equality";
import type { FlowRunStatus, NodeRunStatus } from "../run-status";

/** How a node fares in the run that is shown. */
export class NodeRun {
  readonly status$: Writable<NodeRunStatus>;
  /** In percent; nothing for a node that never told. */
  readonly progress$ = cell<number | undefined>(undefined);
  readonly successCount$ = cell(0);
  /** By the ids of its slots. */
  readonly slots$: Writable<Readonly<Record<string, NodeRunStatus>>>;

  constructor(flowStatus$: Readable<FlowRunStatus>) {
    const own$ = cell<NodeRunStatus>("idle");
    const slots$ = cell<Readonly<Record<string, NodeRunStatus>>>({}, shallowEqual);
    this.status$ = deriveWritable(
      () => (flowStatus$.value === "running" ? own$.value : ended(own$.value)),
      (status) => own$.set(status),
    );
    this.slots$ = deriveWritable(
      () =>
        this.status$.value === "running"
          ? slots$.value
          : Object.fromEntries(Object.entries(slots$.value).map(([id, status]) => [id, ended(status)])),
      (slots) => slots$.set(slots),
      shallowEqual,
    );
  }
}

/** Nothing goes on in a flow that has ended, whatever was told last. */
function ended(status: NodeRunStatus): NodeRunStatus {
  return status === "running" || status === "waiting" ? "idle" : status;
}
