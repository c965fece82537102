/*
 * Drives ProjectsService against an in-memory cloud while vitest's fake clock stands in for real
 * time. Most tests open the project with open(), change a flow through its manifest or the
 * project's files, move the clock on, and then look at the texts in cloud.files and the names in
 * cloud.calls. The events hide, comeBack and told take the place of the page and its other
 * windows. They are made once, while beforeEach gives every test a new cloud, service and bag.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { parse } from "yaml";
import { createEvent, sendEvent } from "#/base/callable-event";
import { cell } from "#/base/cell";
import { DisposableBag } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { replaceDeployment } from "#/pages/client/deployment";
import { flushPage } from "#/pages/client/flush-with-page";
import { KeptRecords } from "#/pages/client/kept-records";
import { createMemoryStore } from "#/pages/client/key-value-store";
import type { PageSignals } from "#/pages/client/page-signals";
import { workspacePath } from "#/pages/client/workspace-paths";
import { FaultyCloud } from "./faulty-cloud";
import { openProject } from "./open-project";
import { ProjectsService } from "./projects-service";

const flowPath = workspacePath("flows", "main", "flow.zv.yaml");

let cloud: FaultyCloud;
let projects: ProjectsService;
let bag: DisposableBag;
let isActive: boolean;
const hide = createEvent();
const comeBack = createEvent();
const told = createEvent<string>();

beforeEach(() => {
  vi.useFakeTimers();
  cloud = new FaultyCloud({ [flowPath]: "title: Tea\n" });
  isActive = true;
  const signals: PageSignals = {
    onHide: (listener) => hide.on(listener),
    onReturn: (listener) => comeBack.on(listener),
    onLeave: () => () => {},
    isActive: () => isActive,
  };
  const windows = { tell: noop, onTold: told, dispose: noop };
  projects = new ProjectsService("user", { call: cloud.call, signals, windows });
  bag = new DisposableBag();
});
// The order matters: emptying the bag starts an asynchronous settling of the files, which needs
// the clock to move before the service that sends them is disposed.
afterEach(async () => {
  bag.dispose();
  await vi.advanceTimersByTimeAsync(100);
  projects.dispose();
  await vi.advanceTimersByTimeAsync(100);
});

/**
 * The registry knows no package, and "main" is certain to be there because the cloud starts with
 * its file.
 */
async function open() {
  const registry = { getPackageInfo: async () => undefined };
  const project = await openProject({ projects, projectId: "project", language$: cell("en"), bag, registry });
  return { ...project, flow: project.workspace.packageMeta.flows.byName.get("main")! };
}

test.each([
  ["nobody sees the page any more", () => sendEvent(hide, undefined)],
  ["the user signs out", () => void flushPage()],
])("when %s, all is saved at once, and once", async (_, happen) => {
  const { flow } = await open();
  // Emptied in place, so that the calls made by opening don't count.
  cloud.calls.length = 0;
  flow.manifest.$$.title.set("Coffee");
  happen();
  // Zero milliseconds run only what is due already, so a save that still waited for its usual
  // delay would miss the check below. The ten seconds after it would reveal a second save.
  await vi.advanceTimersByTimeAsync(0);
  expect(cloud.files.get(flowPath)).toBe("title: Coffee\n");
  await vi.advanceTimersByTimeAsync(10_000);
  expect(cloud.calls).toEqual(["updateProjectFiles"]);
});

// The last column names the call that must come first: an edit finds the foreign flow by way of
// its own save, the other three by asking for the project.
test.each<[string, (flow: Awaited<ReturnType<typeof open>>["flow"]) => void, calls: string]>([
  ["the next save", (flow) => flow.manifest.$$.title.set("Coffee"), "updateProjectFiles"],
  ["the user's return", () => sendEvent(comeBack, undefined), "getProject"],
  ["a save of another window", () => sendEvent(told, "project"), "getProject"],
  ["half a minute", () => vi.advanceTimersByTime(30_000), "getProject"],
])("%s shows what somebody else has changed", async (_, happen, firstCall) => {
  const { flow, workspace } = await open();
  cloud.edit(flowPath.replace("main", "theirs"), "title: Theirs");
  cloud.calls.length = 0;
  happen(flow);
  await vi.advanceTimersByTimeAsync(3000);
  expect([...workspace.packageMeta.flows.byName.keys()]).toEqual(["main", "theirs"]);
  expect(cloud.calls[0]).toBe(firstCall);
});

test("whoever only looks asks for the version alone, and nobody asks while nobody looks", async () => {
  await open();
  cloud.calls.length = 0;
  await vi.advanceTimersByTimeAsync(60_000);
  // Both expected calls belong to the minute before this; the minute after it must add none.
  isActive = false;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(cloud.calls).toEqual(["getProject", "getProject"]);
});

test.each([
  ["somebody else was faster", "title: Tea\nicon: cup\n", noop, "title: Coffee\nicon: cup\n"],
  ["the answer got lost", undefined, () => (cloud.faults.loseAnswer = 1), "title: Coffee\n"],
])("when %s, a save comes through, and nobody hears of a failure", async (_, theirs, happen, expected) => {
  const { flow, project } = await open();
  // A set keeps the order in which kinds were first seen, so a retry adds nothing, but a failure
  // would show as a further entry.
  const states = new Set<string>();
  const stop = project.saves.state$.subscribe(({ kind }) => states.add(kind));
  if (theirs) cloud.edit(flowPath, theirs);
  flow.manifest.$$.title.set("Coffee");
  happen();
  // The cloud notes its calls with push, which makes this the place to hear each name as it comes.
  // Saves go on losing their answers until some other call arrives. Nothing is added to the list
  // meanwhile.
  vi.spyOn(cloud.calls, "push").mockImplementation((name) => {
    // Only the first answer gets lost.
    if (name !== "updateProjectFiles") cloud.faults.loseAnswer = 0;
    return 0;
  });
  await vi.advanceTimersByTimeAsync(3000);
  stop();
  expect([cloud.files.get(flowPath), [...states]]).toEqual([expected, ["waiting", "sending", "clean"]]);
  expect(flow.manifest.toJSON()).toEqual(parse(expected));
});

test("a project that somebody has deleted stays readable, and goes on should the service have been wrong", async () => {
  const { flow, project } = await open();
  cloud.isGone = true;
  flow.manifest.$$.title.set("Coffee");
  await vi.advanceTimersByTimeAsync(5000);
  expect([project.isGone$.peek(), project.read(flowPath)]).toEqual([true, "title: Coffee\n"]);
  cloud.isGone = false;
  await vi.advanceTimersByTimeAsync(60_000);
  expect([project.isGone$.peek(), cloud.files.get(flowPath)]).toEqual([false, "title: Coffee\n"]);
});

test("what is typed in a project that somebody has deleted is there after a reload, also when its user left it first", async () => {
  const kept = new KeptRecords({ database: createMemoryStore(new Map()) });
  // Reads the variable bag at each call, so the second opening lands in the new bag.
  const openIn = (service: ProjectsService) => service.openFiles("project", bag);
  const first = new ProjectsService("ann", { call: cloud.call, kept });
  const project = await openIn(first);
  cloud.isGone = true;
  await project.refresh().catch(noop);
  // A field hands over its text when it is left.
  project.saves.schedule(flowPath, () => "title: Coffee\n", 300);
  // No time has passed since the text was scheduled. The service must settle the files before it
  // lets go of them, or "Coffee" would be lost here.
  bag.dispose();
  await vi.advanceTimersByTimeAsync(1000);
  first.dispose();
  bag = new DisposableBag();
  const again = new ProjectsService("ann", { call: cloud.call, kept });
  // The cloud still says that the project is gone, so this text can only come from the records
  // that both services share.
  expect((await openIn(again)).read(flowPath)).toBe("title: Coffee\n");
  again.dispose();
});

test("a text that is written over an edit of a moment ago shows in the designer", async () => {
  const { flow, project } = await open();
  flow.manifest.$$.title.set("Coffee");
  // The edit to "Coffee" is still unsaved here and must not come back over "Milk", neither in the
  // designer nor in the cloud.
  project.write(flowPath, "title: Milk\n");
  await vi.advanceTimersByTimeAsync(3000);
  expect([flow.manifest.$.title.peek(), cloud.files.get(flowPath)]).toEqual(["Milk", "title: Milk\n"]);
});

test("a run waits until the cloud has the newest files, and tells its progress and its end over a long outage", async () => {
  const restore = replaceDeployment({ endpoints: { PROD: { cloudTaskURL: "http://tasks" } } });
  // Both runs take from this one list in turn: the first up to "success", the second the failure.
  // A number becomes an empty answer with that status. Of the progress, 10 is told once though it
  // comes twice, and the 100 that comes with the success isn't told, which leaves [10, 40].
  const results = [
    { status: "running", progress: 10 },
    { status: "running", progress: 10 },
    ...Array<number>(60).fill(502),
    401, // the user signs in again
    { status: "running", progress: 40 },
    { status: "success", progress: 100, resultData: { answer: 42 } },
    { status: "failed", error: "No more tea" },
  ];
  let textAtStart: string | undefined;
  vi.stubGlobal("fetch", async (_url: string, { method }: RequestInit) => {
    if (method === "POST") {
      // Keeps what the cloud held at the first start; the second run doesn't overwrite it.
      textAtStart ??= cloud.files.get(flowPath);
      return Response.json({ taskID: "task" });
    }
    const result = results.shift();
    return typeof result === "number" ? new Response("", { status: result }) : Response.json(result);
  });
  const { flow } = await open();
  flow.manifest.$$.title.set("Coffee");
  cloud.faults = { ...cloud.faults, refuse: 1 };
  // runBlock tries to save three times, a second apart, so a refusal that ends after 500 ms must
  // not stop the run.
  setTimeout(() => (cloud.faults = { ...cloud.faults, refuse: 0 }), 500);

  // Hides the event of the same name above.
  const told: number[] = [];
  const run = projects.runBlock("project", "main", { onProgress: (progress) => told.push(progress) });
  await vi.advanceTimersByTimeAsync(180_000);
  expect([await run, told, textAtStart]).toEqual([{ answer: 42 }, [10, 40], "title: Coffee\n"]);

  // The expectation is attached before the clock moves, so that the rejection already has a
  // handler when it comes.
  const failing = expect(projects.runBlock("project", "main")).rejects.toThrow("No more tea");
  await vi.advanceTimersByTimeAsync(60_000);
  await failing;
  restore();
});

test("hundreds of subflows that others add at once are read by and by", async () => {
  const { workspace, project } = await open();
  const { byName } = workspace.packageMeta.subflowBlocks;
  const names = Array.from({ length: 500 }, (_, index) => `brew${index}`);
  for (const name of names) {
    cloud.edit(workspacePath("subflows", name, "subflow.zv.yaml"), `description: ${"tea ".repeat(25)}\n`);
  }
  await project.refresh();
  expect(byName.size).toBe(0);
  await vi.advanceTimersByTimeAsync(100);
  // Both sides are sorted as text, where "brew10" comes before "brew2"; the order of arrival
  // doesn't matter.
  expect([...byName.keys()].toSorted()).toEqual(names.toSorted());
});
