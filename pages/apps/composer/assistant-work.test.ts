/*
 * Runs an open project against a fake cloud, with the test in the assistant's part: it edits the
 * workflow file there and emits the news by hand. One scenario goes through the first file, a hand
 * edit followed by two quick writes, and a reconnect. In the end the steps of both sides must be
 * in the open project, and the hand edit in the cloud's text too.
 */
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { EventEmitter } from "#/base/event-emitter";
import { DisposableBag } from "#/base/lifetime";
import { sleep } from "#/base/sleep";
import { FaultyCloud } from "#/pages/flow/workspace/project/faulty-cloud";
import { ProjectsService } from "#/pages/flow/workspace/project/projects-service";
import { BlockRuns } from "../web-ide/block-run";
import { openIde } from "../web-ide/open-ide";
import { showAssistantWork } from "./assistant-work";

const flowPath = "/app/workspace/subflows/from-chat/subflow.zv.yaml";

test("what is changed by hand and what the assistant writes meanwhile are both kept", async () => {
  const cloud = new FaultyCloud({});
  cloud.faults.latencyMs = 5;
  const projects = new ProjectsService("user", { call: cloud.call });
  const bag = new DisposableBag();
  const language$ = cell("en");
  const vault = { items$: cell([]), loading$: cell(false) };
  const runs = bag.add(new BlockRuns());
  const events = new EventEmitter<{ updated: { projectId: string }; connected: void }>();
  const assistant = {
    onProjectFilesUpdated: (listener: (update: { projectId: string }) => void) =>
      events.on("updated", listener),
    onConnected: (listener: () => void) => events.on("connected", listener),
  };
  const open = await openIde({ projects, projectId: "project", language$, vault, runs, assistant, bag });
  bag.add(showAssistantWork(open));
  const tell = () => events.emit("updated", { projectId: "project" });
  // Appends one step to the text that the cloud holds, or to an empty list if there is no file
  // yet, and then spreads the news. It never touches the open project itself.
  const assist = (nodeId: string, news = tell) => {
    const written = cloud.files.get(flowPath) ?? "nodes:\n";
    cloud.edit(flowPath, `${written}  - node_id: ${nodeId}\n    task: llm::ask\n`);
    news();
  };
  const { project, workspace } = open.project;
  const nodes = () => workspace.packageMeta.subflowBlocks.byName.peek("from-chat")?.nodes.$.peek();

  await sleep(10);
  expect(cloud.files.size).toBe(0); // nothing is made before the assistant writes it
  assist("ask");
  await vi.waitFor(() => expect(open.ide.focusedResource$.peek()).toBe(flowPath));
  const question = [{ handle: "question", value: "By hand" }];
  // Neither awaited nor flushed: the next two writes arrive while this value may be known only to
  // the open project.
  nodes()!.get("ask")!.manifest.$$.inputs_from.set(question);
  assist("again");
  assist("split");
  await vi.waitFor(() => expect(nodes()!.size).toBe(3));
  await project.saves.flush();
  // Only the reconnect is emitted here, so the fourth step shows up only if connecting alone makes
  // the project ask the cloud again.
  assist("join", () => events.emit("connected")); // nobody could be told
  await vi.waitFor(() => expect(nodes()!.size).toBe(4));
  expect(nodes()!.get("ask")!.manifest.$.inputs_from.peek()).toEqual(question);
  for (const text of ["By hand", "again", "split"]) expect(cloud.files.get(flowPath)).toContain(text);

  bag.dispose();
  await vi.waitFor(() => expect(projects.holds("project")).toBe(false)); // the layout is still being sent
  projects.dispose();
});
