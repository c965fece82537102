import { batch, cell, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { ReactiveMap } from "#/base/reactive-map";
import type { PreviewPayload } from "#/pages/client/records/part";
import type { FlowRunStatus, NodeRunStatus } from "./run-status";

/** A result that can still be looked at. */
export interface OutputHistoryEntry {
  /** That of the record which holds it. */
  readonly id: string;
  readonly type: "output" | "outputs" | "finished";
  /** By the names of the outputs. */
  readonly values: Readonly<Record<string, unknown>>;
}

export interface NodePreview {
  /** Of a node inside the block, whose preview it shows as its own. */
  readonly innerNodeId: string | undefined;
  readonly payload: PreviewPayload;
}

/** How a node fares in the run that is shown, and what came of it. */
export class NodeRun {
  readonly status$: Writable<NodeRunStatus>;
  /** In percent; nothing for a node that never told. */
  readonly progress$ = cell<number | undefined>(undefined);
  readonly successCount$ = cell(0);
  /** What was told last of the flows in its slots, by the ids of these. */
  readonly slots = new ReactiveMap<string, NodeRunStatus>();
  /** By the ids of the entries, the oldest first. */
  readonly history = new ReactiveMap<string, OutputHistoryEntry>();
  /** By the key that later ones of the same kind replace. */
  readonly previews = new ReactiveMap<string, NodePreview>();
  /** The job that runs the node just now. */
  jobId: string | undefined;

  constructor(flowStatus$: Readable<FlowRunStatus>) {
    const own$ = cell<NodeRunStatus>("idle");
    this.status$ = deriveWritable(
      () => (flowStatus$.value === "running" ? own$.value : ended(own$.value)),
      (status) => own$.set(status),
    );
  }

  slotStatus(slotId: string): NodeRunStatus {
    const status = this.slots.get(slotId) ?? "idle";
    return this.status$.value === "running" ? status : ended(status);
  }

  /** Another run begins. What the last one has shown goes; its results stay until something replaces them. */
  reset(): void {
    this.previews.clear();
    batch(() => {
      this.status$.set("idle");
      this.successCount$.set(0);
      this.#setProgress(0);
    });
  }

  start(jobId: string): void {
    this.jobId = jobId;
    this.previews.clear();
    this.status$.set("running");
  }

  /** Shows something to look at, in place of what bore the same key. */
  preview(innerNodeId: string | undefined, payload: PreviewPayload | undefined): void {
    if (!payload) return;
    const key = [innerNodeId, payload.id].filter(Boolean).join("-") || "_:zv-preview:_";
    this.previews.set(key, { innerNodeId, payload });
  }

  wait(): void {
    this.#setProgress(0);
    this.status$.set("waiting");
  }

  finish(hasFailed: boolean): void {
    batch(() => {
      this.status$.set(hasFailed ? "error" : "success");
      if (hasFailed) return;
      this.#setProgress(100);
      this.successCount$.set(this.successCount$.peek() + 1);
    });
  }

  /** The flow has ended without telling how the node has. */
  leave(): void {
    if (!["running", "waiting"].includes(this.status$.peek())) return;
    this.status$.set("idle");
    this.#setProgress(0);
  }

  #setProgress(progress: number): void {
    if (this.progress$.peek() !== undefined) this.progress$.set(progress);
  }
}

/** Nothing goes on in a flow that has ended, whatever was told last. */
function ended(status: NodeRunStatus): NodeRunStatus {
  return status === "running" || status === "waiting" ? "idle" : status;
}
