/*
 * Checks how a workspace service combines an open package with the installed ones: adding nodes,
 * choosing versions, listing blocks and offering widgets. The helper open() builds both sides from
 * the same set of texts and leaves the service in a shared variable, which is disposed of after
 * each test. Every test therefore has to call open() before it touches the workspace.
 */
import { afterEach, expect, test, vi } from "vitest";
import { createTestFiles, openTestPackage } from "../model/package/test-package";
import { readAddNodeItems } from "./add-node-items";
import { ManifestService } from "./manifest-service";
import { WorkspaceService } from "./workspace-service";

let workspace: WorkspaceService;
afterEach(() => workspace.dispose());

/**
 * A package whose display name must be looked up in its locale file, with one task for everyone
 * and one private. The inputs of "run" include a group heading and an additional input with the
 * value null, which are the cases that adding a node has to tell apart.
 */
const shell = (version: string) => ({
  [`store/shell-${version}/package.zv.yaml`]: `name: shell\ndisplayName: "%name%"\nversion: ${version}`,
  [`store/shell-${version}/zv-locales/en.json`]: `{"name": "Shell"}`,
  [`store/shell-${version}/tasks/run/task.zv.yaml`]: `title: Run
inputs_def: [{handle: code, value: ls, schema_overrides: [{schema: {type: string}}]}, {group: More}, {handle: in}]
additional_inputs: true
additional_inputs_def: [{handle: extra, value: null}]`,
  [`store/shell-${version}/tasks/hidden/task.zv.yaml`]: "private: true",
});

async function open(texts: Readonly<Record<string, string>>) {
  // There is a flow called main in each test, unless its texts replace the file.
  const files = { "flows/main/flow.zv.yaml": "", ...texts };
  const testFiles = createTestFiles(files);
  const installed = new ManifestService({
    files: testFiles.packageFiles,
    language$: testFiles.language$,
    directories: { local: "/app/local", registry: "/app/store" },
  });
  // The installed packages are loaded before the open package is handed their map, so its blocks
  // can be found from the start.
  await installed.refreshAll();
  const opened = await openTestPackage(files, installed.packagesById, testFiles);
  workspace = new WorkspaceService(opened.packageMeta, installed);
  return { ...opened, installed, flow: opened.packageMeta.flows.byName.get("main")! };
}

const runPath = (version: string) => `/app/store/shell-${version}/tasks/run/task.zv.yaml`;

test("a node for an installed block brings its inputs and the dependency, and no number comes back", async () => {
  const { flow, packageMeta } = await open(shell("1.2.0"));
  const block = workspace.findManifest(runPath("1.2.0"));
  if (!block || !("blockType" in block)) throw new Error("The block is missing");
  workspace.addBlockNode(flow, block);
  // This node is run#2; it is added and removed at once, and the next one is run#3 because a used
  // number isn't given out again.
  flow.removeNodes([workspace.addBlockNode(flow, block)]);
  expect(workspace.addBlockNode(flow, block)).toBe("run#3");
  expect(flow.nodes.get("run#1")!.$.blockMeta.value).toBe(block);
  // The group heading yields no input, "in" comes without a value because it has none, and the
  // null of "extra" is kept as a value. The additional input is also repeated in the node's own
  // inputs_def.
  expect(flow.nodes.get("run#1")!.manifest.toJSON()).toEqual({
    node_id: "run#1",
    title: "Run #1",
    task: "shell::run",
    inputs_from: [
      { handle: "code", value: "ls", schema_overrides: [{ schema: { type: "string" } }] },
      { handle: "in" },
      { handle: "extra", value: null },
    ],
    inputs_def: [{ handle: "extra", value: null }],
  });
  // Three nodes were added, yet the dependency is written once.
  expect(packageMeta.manifest.takeText()).toBe("dependencies:\n  shell: 1.2.0\n");
});

test("the version that the package names counts, and else the newest", async () => {
  const { packageMeta } = await open({
    ...shell("1.2.0"),
    ...shell("1.10.0"),
    "package.zv.yaml": "dependencies: {shell: 1.2.0}",
  });
  const version = () => workspace.$.availablePackages.value.get("shell")?.$.version.value;
  expect(version()).toBe("1.2.0");
  packageMeta.manifest.$$.dependencies.set({ shell: "9.9.9" });
  // Version 9.9.9 isn't installed, so the newest one counts. Versions compare by number: as plain
  // text, 1.10.0 would come before 1.2.0.
  expect(version()).toBe("1.10.0");
});

test("what can be added are all blocks but the private ones of others", async () => {
  const { packageMeta } = await open({
    ...shell("1.0.0"),
    "tasks/mine/task.zv.yaml":
      "private: true\ninputs_def: [{handle: v, json_schema: {contentMediaType: zavik/var}}]",
  });
  const namesOf = (withoutVariables: boolean) => {
    const items = readAddNodeItems(packageMeta, workspace.$.availablePackages.value, withoutVariables);
    return [items.ownBlocks, ...items.packages.map(({ blocks }) => blocks)].map((blocks) =>
      blocks.map(({ name }) => name),
    );
  };
  // The package's own private block is offered, while the private one of shell never is. With
  // variables left out "mine" goes as well, since its input holds a variable.
  expect([namesOf(false), namesOf(true)]).toEqual([
    [["mine"], ["run"]],
    [[], ["run"]],
  ]);
});

test("packages that can't be listed or read for a moment stay as they were", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { installed, files, packageFiles, language$ } = await open(shell("1.0.0"));
  const name = () => installed.packagesById.get("shell-1.0.0")?.$.displayName.value;
  // The listing itself fails here, which must not be taken for an empty folder.
  const list = vi.spyOn(packageFiles, "listManifests").mockRejectedValue(new Error("offline"));
  await installed.refreshAll();
  expect(name()).toBe("Shell");
  list.mockRestore();
  // The open quote makes this manifest unreadable, so the earlier one has to stay in use while the
  // language changes.
  files.set("/app/store/shell-1.0.0/package.zv.yaml", "name: 'shell");
  files.set("/app/store/shell-1.0.0/zv-locales/zh-CN.json", `{"name": "命令行"}`);
  files.set(runPath("1.0.0"), "title: 运行");
  language$.set("zh-CN");
  await installed.refreshAll();
  // The old manifest still says "%name%", and the new locale file now fills it in.
  expect(name()).toBe("命令行");
  const run = installed.packagesById.get("shell-1.0.0")!.taskBlocks.byName.get("run");
  // The broken package manifest doesn't keep the task beside it from being read anew.
  expect(run?.$.title.value).toBe("运行");
});

test("a package offers the editors that have a name, and what can be read of them", async () => {
  // The first has no usable name and is dropped. The second loses its label, which falls back to
  // "map", and its schema, as neither has the right type. The third is kept whole.
  const widgets =
    "[{name: {}}, {name: map, label: 5, json_schema: x}, {name: clock, label: Clock, json_schema: {}}]";
  await open({
    "package.zv.yaml": `contributes: {input_widgets: {render: widgets.js, widgets: ${widgets}}}`,
  });
  expect(workspace.$.inputWidgets.value[0]!.widgets).toEqual([
    { name: "map", label: "map" },
    { name: "clock", label: "Clock", jsonSchema: {} },
  ]);
});
