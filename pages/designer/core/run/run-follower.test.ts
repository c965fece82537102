/*
 * Drives a `RunFollower` with made-up engine events and reads the result from the nodes of a test
 * designer. `open` wires both to an event source and a frame that the test draws by hand, so
 * `play` has applied its records when it returns. The constants tell one run in three parts,
 * beginning, results and end, which the tests join as they need.
 */
import { afterEach, expect, test } from "vitest";
import { createEvent, sendEvent } from "#/base/callable-event";
import { countWork } from "#/base/count-work";
import { noop } from "#/base/noop";
import { ReactiveMap } from "#/base/reactive-map";
import type { DesignerStore } from "../designer-store";
import { openTestDesigners } from "../test-designer";
import type { RunEvent, RunRecord } from "./run-event";
import { RunFollower } from "./run-follower";

const path = "/app/workspace/flows/main/flow.zv.yaml";
const run = { session_id: "s", job_id: "j" };
/**
 * `job` is the flow's job, by which an event is matched to the run shown. A block's own job is the
 * outer `job_id`, which some events below override.
 */
const at = (node_id: string, job = "j") => ({ ...run, stacks: [{ flow: path, node_id, flow_job_id: job }] });
/**
 * `a` is a start node and an end node at once: being a start node wins, so it isn't set to
 * waiting.
 */
const willRun = { flow_path: path, start_nodes: ["a"], mid_nodes: ["b"], end_nodes: ["a", "c"] };

const start: readonly RunEvent[] = [
  { type: "FlowStarted", flow_path: path, ...run },
  { type: "FlowNodesWillRun", ...willRun, ...run },
  { type: "BlockStarted", ...at("a"), job_id: "a1" },
];
/**
 * Two of these must have no effect: the preview of job `a0`, since `a` was started by `a1`, and
 * the start of `c`, whose stack names another flow job.
 */
const results: readonly RunEvent[] = [
  { type: "BlockProgress", progress: 33.2, ...at("a") },
  { type: "BlockPreview", payload: { type: "text", data: "old" }, ...at("a"), job_id: "a1" },
  { type: "BlockPreview", payload: { type: "text", data: "new" }, ...at("a"), job_id: "a1" },
  { type: "BlockPreview", payload: { type: "text", data: "other run" }, ...at("a"), job_id: "a0" },
  { type: "BlockOutput", handle: "x", output: 1, ...at("a") },
  { type: "BlockFinished", result: { y: 2 }, ...at("a") },
  { type: "BlockStarted", ...at("b") },
  { type: "BlockFinished", error: "No tea", ...at("b") },
  { type: "BlockStarted", ...at("c", "another job") },
];
const end: readonly RunEvent[] = [{ type: "FlowFinished", flow_path: path, ...run }];

let close: (() => unknown)[] = [];
afterEach(async () => {
  // Last opened, first closed: the follower stops before its designer goes, and the project closes
  // at the end.
  for (const stop of close.toReversed()) await stop();
  close = [];
});

async function open(last: readonly RunEvent[] = []) {
  const text = "nodes: [{node_id: a, values: []}, {node_id: b, values: []}, {node_id: c, values: []}]";
  const opened = await openTestDesigners({ "flows/main/flow.zv.yaml": text });
  const designer = opened.open();
  const happened = createEvent<RunRecord>();
  const designers = new ReactiveMap([[path, designer]]);
  // Counts on across calls, since history is kept by record id: a repeated id would replace an
  // earlier entry.
  let count = 0;
  const records = (events: readonly unknown[]) => events.map((event) => ({ id: `r${count++}`, event }));
  let drawFrame = noop;
  const follower = new RunFollower(
    { subscribe: happened, lastRun: () => Promise.resolve(records(last)), isRerun: () => false },
    designers,
    (callback) => {
      drawFrame = callback;
      return noop;
    },
  );
  close = [opened.project.close, () => designer.dispose(), () => follower.dispose()];
  const play = (events: readonly unknown[]) => {
    records(events).forEach((record) => sendEvent(happened, record));
    drawFrame();
  };
  return { designer, follower, designers, play };
}

const statusOf = (designer: DesignerStore) =>
  [...designer.nodes.values()].map((node) => node.run.status$.peek());

test("a run shows on its nodes while it goes on, and what came of it stays", async () => {
  const { designer, play } = await open();
  play(start);
  expect([designer.runStatus$.peek(), ...statusOf(designer)]).toEqual([
    "running",
    "running",
    "waiting",
    "waiting",
  ]);
  play(results);
  const { progress$, successCount$, previews, history } = designer.nodes.peek("a")!.run;
  // `c` still waits, because its start belonged to another job.
  expect(statusOf(designer)).toEqual(["success", "error", "waiting"]);
  // Progress was 34 after 33.2 was rounded up; the successful finish sets it to 100.
  expect([progress$.peek(), successCount$.peek()]).toEqual([100, 1]);
  // Both accepted previews come without an id of their own, so they share one key and the later
  // replaces the earlier.
  expect([...previews.values()].map(({ payload }) => payload.data)).toEqual(["new"]);
  expect([...history.values()].map(({ type, values }) => [type, ...Object.keys(values)])).toEqual([
    ["output", "x"],
    ["finished", "y"],
  ]);
  play([{ ...end[0]!, job_id: "another job" }]);
  expect(designer.runStatus$.peek()).toBe("running");
  play(end);
  // Only `c` changes with the end of the flow: `leave` turns waiting into idle and keeps success
  // and error.
  expect([designer.runStatus$.peek(), ...statusOf(designer)]).toEqual(["idle", "success", "error", "idle"]);
  expect([...previews.values()]).toHaveLength(1);
  play(start.slice(0, 1));
  expect([...previews.values()]).toEqual([]);
  // A new start clears previews only. The results would go with `FlowNodesWillRun`, which isn't
  // played here.
  expect(history.size).toBe(2);
});

test("a designer that is opened later shows how the last run has ended, and follows one that still goes on", async () => {
  const { designer, follower, play } = await open([...start, ...results]);
  const caughtUp = follower.catchUp(path, designer);
  // Comes while the records of the last run are still awaited, so it is dropped for this designer
  // and `c` is waiting afterwards.
  play([{ type: "BlockStarted", ...at("c") }]);
  await caughtUp;
  expect(statusOf(designer)).toEqual(["success", "error", "waiting"]);
  play([{ type: "BlockStarted", ...at("c") }]);
  expect(statusOf(designer)).toEqual(["success", "error", "running"]);
});

test("a designer that was closed meanwhile is left alone", async () => {
  const { designer, designers, follower } = await open(start);
  const caughtUp = follower.catchUp(path, designer);
  // `catchUp` is still waiting at this point. It looks the designer up again for each record, and
  // no longer finds it.
  designers.delete(path);
  await caughtUp;
  expect(designer.runStatus$.peek()).toBe("idle");
});

test("whatever a block tells, and thousands of times, the rest is shown in a moment", async () => {
  const { designer, play } = await open();
  // The slot is the innermost entry and `a`, which provides it, the one before.
  const slot = (node_id: string) => [...at("a").stacks, { flow: "slot", node_id }];
  const flood = Array.from({ length: 10_000 }, (_, index) => [
    { type: "BlockOutput", handle: "x", output: index, ...at("a") },
    { type: "SlotflowStarted", ...run, stacks: slot(`${index}`) },
  ]);
  // Comes before the flood, as the second of these clears the history of all nodes. Of the rest
  // only the progress of 1e9 leaves a trace, cut down to 100.
  const odd = [
    null,
    { type: "FlowNodesWillRun", flow_path: path },
    { type: "BlockFinished", stacks: 5 },
    { type: "BlockPreview", payload: "text", ...at("a"), job_id: "a1" },
    { type: "BlockProgress", progress: "some", ...at("a") },
    { type: "BlockProgress", progress: 1e9, ...at("a") },
  ];
  const workedMs = countWork();
  play([...start, ...odd, ...flood.flat()]);
  expect(workedMs()).toBeLessThan(1500);
  const { history, slots, progress$, previews } = designer.nodes.peek("a")!.run;
  // Each output is a record of its own and each slot has its own id, so none of the 10,000
  // replaces another.
  expect([history.size, slots.size, progress$.peek(), previews.size]).toEqual([10_000, 10_000, 100, 0]);
  expect(statusOf(designer)).toEqual(["running", "waiting", "waiting"]);
});
