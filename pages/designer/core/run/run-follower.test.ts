import { afterEach, expect, test } from "vitest";
import { createEvent, sendEvent } from "#/base/callable-event";
import { ReactiveMap } from "#/base/reactive-map";
import type { DesignerStore } from "../designer-store";
import { openTestDesigners } from "../test-designer";
import type { RunEvent, RunRecord } from "./run-event";
import { RunFollower } from "./run-follower";

const path = "/app/workspace/flows/main/flow.zv.yaml";
const run = { session_id: "s", job_id: "j" };
const at = (node_id: string, job = "j") => ({ ...run, stacks: [{ flow: path, node_id, flow_job_id: job }] });
const willRun = { flow_path: path, start_nodes: ["a"], mid_nodes: ["b"], end_nodes: ["a", "c"] };

const start: readonly RunEvent[] = [
  { type: "FlowStarted", flow_path: path, ...run },
  { type: "FlowNodesWillRun", ...willRun, ...run },
  { type: "BlockStarted", ...at("a"), job_id: "a1" },
];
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
  for (const stop of close.toReversed()) await stop();
  close = [];
});

async function open(last: readonly RunEvent[] = []) {
  const text = "nodes: [{node_id: a, values: []}, {node_id: b, values: []}, {node_id: c, values: []}]";
  const opened = await openTestDesigners({ "flows/main/flow.zv.yaml": text });
  const designer = opened.open();
  const happened = createEvent<RunRecord>();
  const designers = new ReactiveMap([[path, designer]]);
  const records = (events: readonly RunEvent[]) => events.map((event, index) => ({ id: `r${index}`, event }));
  const follower = new RunFollower(
    { subscribe: happened, lastRun: () => Promise.resolve(records(last)), isRerun: () => false },
    designers,
  );
  close = [opened.project.close, () => designer.dispose(), () => follower.dispose()];
  const play = (events: readonly RunEvent[]) =>
    records(events).forEach((record) => sendEvent(happened, record));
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
  const { progress$, successCount$, previews, history$ } = designer.nodes.peek("a")!.run;
  expect(statusOf(designer)).toEqual(["success", "error", "waiting"]);
  expect([progress$.peek(), successCount$.peek()]).toEqual([100, 1]);
  expect([...previews.values()].map(({ payload }) => payload.data)).toEqual(["new"]);
  expect(history$.peek().map(({ type, values }) => [type, ...Object.keys(values)])).toEqual([
    ["output", "x"],
    ["finished", "y"],
  ]);
  play([{ ...end[0]!, job_id: "another job" }]);
  expect(designer.runStatus$.peek()).toBe("running");
  play(end);
  expect([designer.runStatus$.peek(), ...statusOf(designer)]).toEqual(["idle", "success", "error", "idle"]);
  expect([...previews.values()]).toHaveLength(1);
  play(start.slice(0, 1));
  expect([...previews.values()]).toEqual([]);
  expect(history$.peek()).toHaveLength(2);
});

test("a designer that is opened later shows how the last run has ended, and follows one that still goes on", async () => {
  const { designer, follower, play } = await open([...start, ...results]);
  const caughtUp = follower.catchUp(path, designer);
  play([{ type: "BlockStarted", ...at("c") }]);
  await caughtUp;
  expect(statusOf(designer)).toEqual(["success", "error", "waiting"]);
  play([{ type: "BlockStarted", ...at("c") }]);
  expect(statusOf(designer)).toEqual(["success", "error", "running"]);
});

test("a designer that was closed meanwhile is left alone", async () => {
  const { designer, designers, follower } = await open(start);
  const caughtUp = follower.catchUp(path, designer);
  designers.delete(path);
  await caughtUp;
  expect(designer.runStatus$.peek()).toBe("idle");
});
