import { batch } from "#/base/cell";
import { isRecord } from "#/base/is-record";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { ReadableMap } from "#/base/reactive-map";
import type { DesignerStore } from "../designer-store";
import type { NodeStore } from "../graph/node-store";
import type { OutputHistoryEntry } from "./node-run";
import type { RunEvent, RunEvents, RunRecord } from "./run-event";
import type { NodeRunStatus } from "./run-status";

/** Answers the open designer of a manifest, if it may be touched. */
type FindDesigner = (manifestPath: string) => DesignerStore | undefined;

interface FlowJob {
  readonly jobId: string;
  readonly sessionId: string;
}

/** Shows in the open designers how their flows run, and how the last run of one that has just been opened has ended. */
export class RunFollower implements Disposable {
  readonly #events: RunEvents;
  readonly #designers: ReadableMap<string, DesignerStore>;
  /** The run that each designer shows, by the path of its manifest. */
  readonly #jobs = new Map<string, FlowJob>();
  /** Those that still get the records of their last run: what comes meanwhile would be overtaken. */
  readonly #catchingUp = new Set<DesignerStore>();
  readonly #bag = new DisposableBag();

  constructor(events: RunEvents, designers: ReadableMap<string, DesignerStore>) {
    this.#events = events;
    this.#designers = designers;
    this.#bag.add(
      events.subscribe((record) =>
        this.#apply(record, (path) => {
          const designer = designers.peek(path);
          return designer && !this.#catchingUp.has(designer) ? designer : undefined;
        }),
      ),
    );
  }

  async catchUp(path: string, designer: DesignerStore): Promise<void> {
    this.#catchingUp.add(designer);
    try {
      const records = await this.#events.lastRun(path);
      const find = (own: string) =>
        own === path && this.#designers.peek(path) === designer ? designer : undefined;
      batch(() => records.forEach((record) => this.#apply(record, find)));
    } catch (error) {
      console.warn(`[RunFollower] the last run of ${path} can't be shown`, error);
    } finally {
      this.#catchingUp.delete(designer);
    }
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #apply({ id, event }: RunRecord, find: FindDesigner): void {
    this.#applyToFlow(event, find);
    this.#applyToSlot(event, find);
    const node = this.#nodeOf(event, -1, find);
    if (node) this.#applyToNode(event, node);
    if (node && (event.stacks?.length ?? 0) === 1) addToHistory(id, event, node);
  }

  #applyToFlow(event: RunEvent, find: FindDesigner): void {
    switch (event.type) {
      case "FlowStarted":
      case "SlotflowStarted":
      case "SubflowBlockStarted": {
        const path = "flow_path" in event ? event.flow_path : event.block_path;
        const designer = find(path ?? "");
        if (!designer) return;
        this.#jobs.set(path!, { jobId: event.job_id, sessionId: event.session_id });
        designer.runStatus$.set("running");
        for (const { run } of designer.nodes.$.peek().values()) run.reset();
        return;
      }
      case "FlowFinished":
      case "SlotflowFinished":
      case "SubflowBlockFinished": {
        const path = ("flow_path" in event ? event.flow_path : event.block_path) ?? "";
        const designer = find(path);
        if (!designer || this.#jobs.get(path)?.jobId !== event.job_id) return;
        for (const { run } of designer.nodes.$.peek().values()) run.leave();
        designer.runStatus$.set("idle");
        this.#jobs.delete(path);
        return;
      }
      case "SessionFinished":
        for (const [path, { sessionId }] of this.#jobs) {
          if (sessionId === event.session_id) find(path)?.runStatus$.set("idle");
        }
        return;
      case "FlowNodesWillRun": {
        const designer = find(event.flow_path);
        const { start_nodes, mid_nodes, end_nodes } = event;
        const all = [...start_nodes, ...mid_nodes, ...end_nodes];
        const again = this.#events.isRerun(event.flow_path) ? all : undefined;
        for (const { nodeId, run } of designer?.nodes.$.peek().values() ?? []) {
          if (!again || again.includes(nodeId)) run.history$.set([]);
          if (all.includes(nodeId) && !start_nodes.includes(nodeId)) run.wait();
        }
      }
    }
  }

  #applyToSlot(event: RunEvent, find: FindDesigner): void {
    if (event.type !== "SlotflowStarted" && event.type !== "SlotflowFinished") return;
    const slot = event.stacks?.at(-1)?.node_id;
    const provider = this.#nodeOf(event, -2, find);
    if (slot === undefined || !provider) return;
    const { slots$ } = provider.run;
    const ended: NodeRunStatus = "error" in event && event.error ? "error" : "success";
    slots$.set({ ...slots$.peek(), [slot]: event.type === "SlotflowStarted" ? "running" : ended });
  }

  #applyToNode(event: RunEvent, { run }: NodeStore): void {
    switch (event.type) {
      case "BlockStarted":
      case "SubflowBlockStarted":
        run.start(event.job_id);
        return;
      case "BlockProgress":
        run.progress$.set(Math.ceil(event.progress));
        return;
      case "BlockPreview":
        if (run.jobId === event.job_id) run.preview(event.node_id, event.payload);
        return;
      case "BlockFinished":
      case "SubflowBlockFinished":
        run.finish(Boolean(event.error));
    }
  }

  /** The node at a place of the stack, as long as its designer shows the same run. */
  #nodeOf({ stacks }: RunEvent, index: number, find: FindDesigner): NodeStore | undefined {
    const place = stacks?.at(index);
    if (!place || this.#jobs.get(place.flow)?.jobId !== place.flow_job_id) return undefined;
    return find(place.flow)?.nodes.peek(place.node_id);
  }
}

function addToHistory(id: string, event: RunEvent, { run }: NodeStore): void {
  const entry = historyEntry(event);
  if (entry) run.history$.set([...run.history$.peek(), { id, ...entry }]);
}

function historyEntry(event: RunEvent): Omit<OutputHistoryEntry, "id"> | undefined {
  switch (event.type) {
    case "BlockOutput":
    case "SubflowBlockOutput":
      return { type: "output", values: { [event.handle]: event.output } };
    case "BlockOutputs":
      return isRecord(event.outputs) ? { type: "outputs", values: event.outputs } : undefined;
    case "BlockFinished":
      return isRecord(event.result) ? { type: "finished", values: event.result } : undefined;
    default:
      return undefined;
  }
}
