/*
 * Exercises the workspace services from the client's side, over the connection of a project opened
 * from a handful of texts. Each test connects, picks a service by its id, and then compares the
 * answers with what the project's files hold. The project is opened anew before each test and
 * closed after it, so no test sees another's writes, but steps within a test build on each other
 * and can't be reordered.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PACKAGE_STORE_PATHS, workspacePath } from "#/pages/client/workspace-paths";
import { openTestProject } from "../project/test-project";
import { designerServiceId } from "./designer-service";
import { FILE_SERVICE_ID } from "./file-service";
import { MANIFEST_SERVICE_ID } from "./manifest-file-service";
import { PACKAGE_MANAGER_SERVICE_ID } from "./package-manager-service";
import { storageServiceId } from "./storage-service";
import { templateServiceId } from "./template-service";
import { workspaceInfoServiceId } from "./workspace-info-service";

const root = workspacePath();
/**
 * The storage text is cut off on purpose: the last test needs it to be invalid JSON. The two
 * dependencies are one with a scope and one without, since their folders are nested differently.
 */
const texts = {
  "package.zv.yaml": "name: tea\ndependencies: { '@makers/cups': 1.2.0, pots: 2.0.0 }",
  "flows/main/flow.zv.yaml": "title: Main",
  "flows/main/scriptlets/+scriptlet#1.py": "one",
  "subflows/brew/subflow.zv.yaml": "title: Brew",
  "tasks/pour/task.zv.yaml": "title: Pour",
  "tasks/pour/__init__.py": "pour",
  ".zavik/.storage.json": "{ broken",
};

let project: Awaited<ReturnType<typeof openTestProject>>;

beforeEach(async () => {
  // Stands for the registry, so that no test needs the network. The packageId has the form of the
  // folder names expected below, such as pots-2.0.0.
  const getPackageInfo = async (packageName: string, packageVersion = "") => ({
    packageId: `${packageName}-${packageVersion}`,
    packageName,
    packageVersion,
    title: packageName,
    description: "",
    icon: "",
    blocks: [],
  });
  project = await openTestProject(texts, { registry: { getPackageInfo } });
  // The packages arrive some time after the project has opened; without the wait a test could list
  // the registry's folder too early.
  await vi.waitFor(() => expect(project.workspace.installed.packagesById.size).toBe(2));
});
afterEach(() => project.close());

test("files are read by their etags, also those of packages, and written in the open package alone", async () => {
  const files = project.connect().use(FILE_SERVICE_ID);
  const path = `${root}/package.zv.yaml`;
  const first = await files.readFile(path);
  // Narrows the type: undefined and true are ruled out, so first has a content and an etag.
  if (typeof first !== "object") throw new Error("The file is missing");
  expect(await files.readFile(path, first.etag)).toBe(true);
  const text = first.content.replace("tea", "coffee");
  await files.writeToFile(path, text);
  // The old etag no longer fits the new text, so the content comes back instead of true.
  expect(await files.readFile(path, first.etag)).toMatchObject({ content: text });
  // The root is a folder and has no text to read, and ensureFile answers undefined because the
  // file exists already.
  expect([await files.readFile(root), await files.ensureFile(path, "")]).toEqual([undefined, undefined]);

  const { registry } = PACKAGE_STORE_PATHS;
  // A listing goes one level deep, so a scoped package shows up as its scope's folder;
  // listManifests below finds it under its full name.
  expect(await files.readdir(registry)).toEqual(["@makers", "pots-2.0.0"]);
  expect(await files.readdir(`${registry}/@makers`)).toEqual(["cups-1.2.0"]);
  const names = (await project.connect().use(MANIFEST_SERVICE_ID).listManifests(registry, "package")).map(
    ({ name }) => name,
  );
  expect(names).toEqual(["@makers/cups-1.2.0", "pots-2.0.0"]);

  // Three ways to be outside: in an installed package, by climbing out with "..", and in a sibling
  // folder whose name merely begins like the root. The message quotes the path as it was given.
  for (const outside of [`${registry}/pots-2.0.0/package.zv.yaml`, `${root}/../secret`, `${root}2/a`]) {
    await expect(files.writeToFile(outside, "")).rejects.toThrow(`Permission denied: ${outside}`);
    await expect(files.rm(outside)).rejects.toThrow(`Permission denied: ${outside}`);
  }
  // The target lies inside its own source, so the copy is refused.
  await expect(files.cp(root, `${root}/copy`)).rejects.toThrow(
    `Cannot copy directory to its subdirectory: ${root} -> ${root}/copy`,
  );
});

test("folders and scripts are copied whole, under names that are free", async () => {
  const manifests = project.connect().use(MANIFEST_SERVICE_ID);
  const flow = `${root}/flows/main`;
  expect(await manifests.copyFileDir(flow, flow.replace("main", "new"))).toBe(`${root}/flows/new`);
  // The same call as before, but flows/new is taken by now.
  expect(await manifests.copyFileDir(flow, `${root}/flows/new`)).toBe(`${root}/flows/new-copy`);
  const script = `${flow}/scriptlets/+scriptlet#1.py`;
  // The wanted name belongs to a script already, so the moved one goes beside it and neither text
  // is lost.
  const moved = await manifests.renameFileDir(script, `${root}/tasks/pour/__init__.py`);
  expect(moved).toBe(`${root}/tasks/pour/__init__-copy.py`);
  expect([project.files.read(moved), project.files.read(script)]).toEqual(["one", undefined]);
  // The flow was copied along with its script #1, so the next number there is 2. The answer is
  // relative to the flow's folder.
  expect(await manifests.duplicateScriptletFile(`${root}/flows/new`, moved)).toBe(
    "scriptlets/+scriptlet#2.py",
  );
  const next = await manifests.nextManifestFile(`${root}/slotflows`, "slotflow", "+slotflow");
  expect(next.manifestPath).toBe(`${root}/slotflows/+slotflow#1/slotflow.zv.yaml`);
  // Number 1 was just written by nextManifestFile.
  expect(await manifests.produceNextDirName(`${root}/slotflows`, "+slotflow")).toBe("+slotflow#2");
});

test("new blocks get a name of their own that leads nowhere else", async () => {
  const templates = project.connect().use(templateServiceId);
  const create = (blockName: string, blockType: "task" | "subflow" = "subflow") =>
    templates.createBlock({ blockName, blockType });
  expect(await create("steep")).toBe(`${root}/subflows/steep/subflow.zv.yaml`);
  const refused = {
    "": "A name is missing",
    "../x": "Invalid block name: ../x",
    "a b": "Invalid block name: a b",
  };
  // Bad names and taken ones are refused alike. "brew" is a subflow and "pour" a task, so a new
  // subflow must differ from blocks of both kinds.
  for (const [name, message] of Object.entries({
    ...refused,
    brew: '"brew" exists already',
    pour: "exists",
  })) {
    await expect(create(name)).rejects.toThrow(message);
  }
  // The name is fine here, so the refusal comes from the type.
  await expect(create("new", "task")).rejects.toThrow(
    "Only subflow blocks are supported in web environment.",
  );
  const copy = {
    blockName: "brew2",
    blockType: "subflow" as const,
    sourceBlockPath: `${root}/subflows/brew/subflow.zv.yaml`,
  };
  expect(project.files.read(await templates.createBlockByCopy(copy))).toBe("title: Brew");
  // Both new blocks are entered in the package's manifest, though not in the order in which they
  // were made.
  expect(project.workspace.packageMeta.manifest.$.ui.peek()).toEqual({ blocks: ["brew2", "steep"] });
  await expect(templates.createBlockByCopy({ ...copy, sourceBlockPath: "/x" })).rejects.toThrow(
    "Source block not found: /x",
  );
});

test("layouts, entries and settings are found where they belong", async () => {
  const designers = project.connect().use(designerServiceId);
  const { path, source } = await designers.locateAndReadUIFile(`${root}/flows/main/flow.zv.yaml`);
  expect([path, source]).toEqual([`${root}/flows/main/.flow.ui.zv.json`, null]);
  await designers.writeUIFile(path, "{}");
  // The empty text removes the file that the line before has written.
  await designers.writeUIFile(path, "");
  expect(project.files.exists(path)).toBe(false);
  await expect(designers.locateAndReadUIFile("/a.yaml")).rejects.toThrow("Invalid manifest path /a.yaml");

  const info = project.connect().use(workspaceInfoServiceId);
  const task = `${root}/tasks/pour/task.zv.yaml`;
  expect(await info.getTaskEntryPath(task, "python")).toBe(`${root}/tasks/pour/__init__.py`);
  // The task has an __init__.py but no index.js, which is the default for nodejs.
  expect(await info.getTaskEntryPath(task, "nodejs")).toBeUndefined();
  // Two steps up from tasks/pour is the root, so what remains is the bare file name.
  expect(await info.resolveResource("../../icon.png", task)).toBe("icon.png");

  const storage = project.connect().use(storageServiceId);
  await storage.updateItems({ insert: { view: { zoom: 2 }, old: 1 }, delete: [] });
  // Takes away "old" alone; "view" from the first update must survive.
  await storage.updateItems({ insert: {}, delete: ["old"] });
  expect(await storage.getItems()).toEqual({ view: { zoom: 2 } });
  expect(project.files.read(workspacePath(".zavik/.storage.json"))).toBe(
    '{\n  "view": {\n    "zoom": 2\n  }\n}',
  );
  // The unreadable text was set aside under another name and not lost when the storage was
  // written.
  expect(project.files.read(workspacePath(".zavik/.storage.broken.json"))).toBe("{ broken");

  const manager = project.connect().use(PACKAGE_MANAGER_SERVICE_ID);
  await expect(manager.installAll()).rejects.toThrow("Method not implemented.");
});
