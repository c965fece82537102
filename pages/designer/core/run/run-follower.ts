/*
 * Carries what the flow engine tells into the designers that are open. Live records gather in a
 * frame queue and are applied together, while `catchUp` fetches the records of a last run and
 * sends them the same way. Each event is tried on the flow, on a slot and on the node it came
 * from. The map of jobs ties these together: the start of a flow enters its job, and later events
 * count for a node only if their stack names that job. A designer that is catching up is hidden
 * from live records until its old ones are applied.
 */
import { batch } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { ReadableMap } from "#/base/reactive-map";
import { FrameQueue, type RequestFrame } from "#/pages/client/frame-queue";
import type { DesignerStore } from "../designer-store";
import type { NodeStore } from "../graph/node-store";
import type { OutputHistoryEntry } from "./node-run";
import { readRunEvent, type RunEvent, type RunEvents, type RunRecord } from "./run-event";
import type { NodeRunStatus } from "./run-status";

/** Answers the open designer of a manifest, if it may be touched. */
type FindDesigner = (manifestPath: string) => DesignerStore | undefined;

/**
 * The end of a flow is matched by its job, the end of a session by the session, which may cover
 * several flows.
 */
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
  /** A block may tell of thousands of things at once. */
  readonly #news: FrameQueue<RunRecord>;
  readonly #bag = new DisposableBag();

  constructor(events: RunEvents, designers: ReadableMap<string, DesignerStore>, requestFrame?: RequestFrame) {
    this.#events = events;
    this.#designers = designers;
    const find = (path: string) => {
      const designer = designers.peek(path);
      return designer && !this.#catchingUp.has(designer) ? designer : undefined;
    };
    this.#news = this.#bag.add(new FrameQueue((records) => this.#applyAll(records, find), requestFrame));
    this.#bag.add(events.subscribe((record) => this.#news.push(record)));
  }

  async catchUp(path: string, designer: DesignerStore): Promise<void> {
    this.#catchingUp.add(designer);
    try {
      const records = await this.#events.lastRun(path);
      // Empties the queue while the designer is still hidden. Left for the next frame, these
      // records would be applied on top of the fetched ones, though those may contain them
      // already.
      this.#news.flush();
      // Touches this one designer only, and only while it is still the open one: it may have been
      // closed or replaced during the wait.
      const find = (own: string) =>
        own === path && this.#designers.peek(path) === designer ? designer : undefined;
      this.#applyAll(records, find);
    } catch (error) {
      console.warn(`[RunFollower] the last run of ${path} can't be shown`, error);
    } finally {
      // Needed after a failure too, or live records would never reach this designer again.
      this.#catchingUp.delete(designer);
    }
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #applyAll(records: readonly RunRecord[], find: FindDesigner): void {
    batch(() => {
      for (const { id, event } of records) {
        // An event that can't be read is skipped, and the others in the batch still count.
        const known = readRunEvent(event);
        if (known) this.#apply(id, known, find);
      }
    });
  }

  /**
   * One event can count in several places: `SubflowBlockStarted` begins the run of the flow at its
   * `block_path`, and starts the node that holds this block in the flow around it.
   */
  #apply(id: string, event: RunEvent, find: FindDesigner): void {
    this.#applyToFlow(event, find);
    this.#applyToSlot(event, find);
    const node = this.#nodeOf(event, -1, find);
    if (node) this.#applyToNode(event, node);
    // Only blocks directly in the outermost flow leave results. With two stack entries, as inside
    // a subflow, a node shows its status but gets no history.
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
        // The late end of an earlier run must not stop the one that is shown now.
        if (!designer || this.#jobs.get(path)?.jobId !== event.job_id) return;
        // Has to come before the flow turns idle: `leave` reads `status$`, which shows running and
        // waiting as idle once the flow has stopped, and would then return without resetting
        // progress.
        for (const { run } of designer.nodes.$.peek().values()) run.leave();
        designer.runStatus$.set("idle");
        this.#jobs.delete(path);
        return;
      }
      case "SessionFinished":
        for (const [path, { sessionId }] of this.#jobs) {
          // The nodes needn't be told, as their status depends on that of the flow. The job stays
          // in the map, so a `FlowFinished` that follows still finds it.
          if (sessionId === event.session_id) find(path)?.runStatus$.set("idle");
        }
        return;
      case "FlowNodesWillRun": {
        const designer = find(event.flow_path);
        const { start_nodes, mid_nodes, end_nodes } = event;
        const starting = new Set(start_nodes);
        const all = new Set([...start_nodes, ...mid_nodes, ...end_nodes]);
        const isRerun = this.#events.isRerun(event.flow_path);
        for (const { nodeId, run } of designer?.nodes.$.peek().values() ?? []) {
          // A full run clears the results of all nodes, a partial one only of those that run
          // again.
          if (!isRerun || all.has(nodeId)) run.history.clear();
          if (all.has(nodeId) && !starting.has(nodeId)) run.wait();
        }
      }
    }
  }

  #applyToSlot(event: RunEvent, find: FindDesigner): void {
    if (event.type !== "SlotflowStarted" && event.type !== "SlotflowFinished") return;
    const slot = event.stacks?.at(-1)?.node_id;
    // The last entry names the slot, so the node that provides it is one further out.
    const provider = this.#nodeOf(event, -2, find);
    if (slot === undefined || !provider) return;
    const ended: NodeRunStatus = "error" in event && event.error ? "error" : "success";
    provider.run.slots.set(slot, event.type === "SlotflowStarted" ? "running" : ended);
  }

  #applyToNode(event: RunEvent, { run }: NodeStore): void {
    switch (event.type) {
      case "BlockStarted":
      case "SubflowBlockStarted":
        run.start(event.job_id);
        return;
      case "BlockProgress":
        // Rounded up and kept within 0 to 100: 33.2 becomes 34.
        run.progress$.set(Math.min(100, Math.max(0, Math.ceil(event.progress))));
        return;
      case "BlockPreview":
        // A preview from an earlier job of the same node is dropped.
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
    // Once a flow has finished its job is gone from the map, so late events that name it are
    // ignored.
    if (!place || this.#jobs.get(place.flow)?.jobId !== place.flow_job_id) return undefined;
    return find(place.flow)?.nodes.peek(place.node_id);
  }
}

function addToHistory(id: string, event: RunEvent, { run }: NodeStore): void {
  const entry = historyEntry(event);
  // Kept under the record's id, so a record that is applied twice still makes one entry.
  if (entry) run.history.set(id, { id, ...entry });
}

function historyEntry(event: RunEvent): Omit<OutputHistoryEntry, "id"> | undefined {
  switch (event.type) {
    case "BlockOutput":
    case "SubflowBlockOutput":
      return { type: "output", values: { [event.handle]: event.output } };
    case "BlockOutputs":
      return { type: "outputs", values: event.outputs };
    case "BlockFinished":
      // A block that finishes without a result, as a failed one may, adds no entry.
      return event.result && { type: "finished", values: event.result };
    default:
      return undefined;
  }
}
