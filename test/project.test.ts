/*
 * Takes one project through its life without a window: it is created, given a subflow with a block
 * from the registry, run, translated, changed from elsewhere and opened again. The setup puts the
 * token of a fresh sign-in and the settings of the local cloud in place before the services are
 * made. Edits are made on manifests in memory, and the runs and the reopening show whether they
 * have reached the cloud.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { DisposableBag } from "#/base/lifetime";
import { sleep } from "#/base/sleep";
import { startTestCloud, type TestCloud } from "#/cloud/test-cloud";
import { signInTo } from "#/cloud/test-sign-in";
import { replaceDeployment } from "#/pages/client/deployment";
import { openProject } from "#/pages/flow/workspace/project/open-project";
import { ProjectsService } from "#/pages/flow/workspace/project/projects-service";
import { RegistryPackageInfoCache } from "#/pages/flow/workspace/registry/package-info-cache";
import { packageReadmeCache } from "#/pages/flow/workspace/registry/package-readme-cache";

// The parts of a page that need no window, against the local cloud.

const page = globalThis as { [token: symbol]: string | undefined };
const tokenSlot = Symbol.for("%NZTKO-Fmuks%");

let cloud: TestCloud;
let projects: ProjectsService;
let bag: DisposableBag;
let restore: () => void;

beforeEach(async () => {
  cloud = await startTestCloud();
  page[tokenSlot] = /zavik-token=([^;]+)/.exec(await signInTo(cloud.settings.webAppURL))![1];
  restore = replaceDeployment(cloud.settings);
  projects = new ProjectsService("alex");
  bag = new DisposableBag();
  // These two faults only change how fast the cloud goes; the faults set within the test make it
  // fail.
  await cloud.fault("cloud-tasks", { seconds: 0 });
  await cloud.fault("pace", { factor: 100 });
});
afterEach(async () => {
  bag.dispose();
  projects.dispose();
  // Leaves a moment for what is still under way, before the deployment and the token that it may
  // need are taken away.
  await sleep(100);
  restore();
  delete page[tokenSlot];
});

/**
 * `vi.waitFor` gives up after one second by default, which can be too short for packages and files
 * that come from the cloud.
 */
const patiently = { timeout: 20_000 };

test("a flow is built, run, opened again and changed by somebody else", async () => {
  const language$ = cell("en");
  const { id } = await projects.createProject({ name: "Tea" });
  // Reads `bag` when it is called, so the later call uses the new bag. It also brings an empty
  // package cache each time.
  const open = () =>
    openProject({ projects, projectId: id, language$, bag, registry: new RegistryPackageInfoCache() });
  const { editor, workspace, project } = await open();
  const packageOf = (name: string) => workspace.$.availablePackages.value.get(name);

  const brew = await editor.createSubflow("brew");
  const info = await new RegistryPackageInfoCache().getPackageInfo("array");
  const join = workspace.addRegistryBlockNode(
    brew,
    info!.blocks.find(({ blockName }) => blockName === "join")!,
  );
  await vi.waitFor(() => expect(packageOf("array")?.$.displayName.value).toBe("Lists"), patiently);
  // Leads the `text` of the joining node out of the subflow as `output`, which is why a run
  // answers with an object that has this one key.
  brew.manifest.$$.outputs_from.set([
    { handle: "output", from_node: [{ node_id: join, output_handle: "text" }] },
  ]);
  const setItems = (items: readonly string[]) => {
    const node = brew.nodes.get(join)!.manifest;
    node.$$.inputs_from.set([{ handle: "items", value: items }]);
  };

  setItems(["water", "leaves"]);
  // The save that has to come before the run fails at first. The run must still see the new items,
  // so it can't start from what the cloud held before.
  await cloud.fault("answer", { path: "/rpc/updateProjectFiles", status: 500 });
  expect(await projects.runBlock(id, "brew")).toEqual({ output: "water, leaves" });
  setItems(["milk"]);
  // Now the answer to the save is cut off twice. A run on the old files would give "water, leaves"
  // again.
  await cloud.fault("answer", { path: "/rpc/updateProjectFiles", cutAfter: 0, times: 2 });
  expect(await projects.runBlock(id, "brew")).toEqual({ output: "milk" });
  await expect(projects.runBlock(id, "missing")).rejects.toThrow('There is no block "missing"');

  // The project stays open while the language changes, and the name of a package that is already
  // there has to follow.
  language$.set("zh-CN");
  await vi.waitFor(() => expect(packageOf("array")?.$.displayName.value).toBe("列表"), patiently);
  expect(await packageReadmeCache.getPackageReadmeByUrl(info!.readmeUrl!)).toContain("# Lists");

  await cloud.fault("project-files", { jsonAsObjects: true });
  await cloud.fault("project-edit", { path: "zv-locales/en.json", text: '{"tea": "Tea"}' });
  await cloud.fault("project-edit", { path: "subflows/other/subflow.zv.yaml", text: 'title: "%tea%"' });
  // Made after the edits of somebody else and before the refresh, which has to bring in theirs
  // without undoing this one.
  brew.manifest.$$.title.set("Brew");
  await project.refresh();
  const other = () => workspace.packageMeta.subflowBlocks.byName.get("other");
  await vi.waitFor(() => expect(other()).toBeDefined(), patiently);
  // The title "%tea%" is looked up in the locale file. The language is zh-CN by now, but only an
  // English text was added, so "Tea" shows that English steps in.
  expect([other()!.$.title.value, brew.$.title.value]).toEqual(["Tea", "Brew"]);

  // What was edited a moment ago is there when the project is opened again.
  bag.dispose();
  // A disposed bag can't serve the second opening; the new one is also what the teardown disposes.
  bag = new DisposableBag();
  const reopened = (await open()).workspace.packageMeta.subflowBlocks.byName;
  expect(["brew", "other"].map((name) => reopened.get(name)?.$.title.value)).toEqual(["Brew", "Tea"]);
});
