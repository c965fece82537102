import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import { isRecord } from "#/base/is-record";
import { formatTimeFromNow } from "#/base/time-from-now";
import { AppletCache } from "#/pages/apps/applets/applet-cache";
import { lookOf } from "#/pages/apps/applets/applet-look";
import { AppletService } from "#/pages/apps/applets/applet-service";
import { runStatusOf } from "#/pages/apps/applets/run-status";
import { groupInputHandleDefs } from "#/pages/apps/run-form/group-input-handle-defs";
import { inputFieldKindOf } from "#/pages/apps/run-form/input-field-kind";
import { inputsOf, proposedValueOf, shownFromStart } from "#/pages/apps/run-form/input-values";
import { taskBlockOf } from "#/pages/apps/try/history/task-block";
import { sectionRows } from "#/pages/apps/try/section-rows";
import { callProcedure } from "#/pages/client/call-procedure";
import {
  countDashboardTasks,
  createCloudTask,
  getLatestTasks,
  getTaskDashboard,
  getTaskResult,
  isTaskUnfinished,
  listServerlessTasks,
} from "#/pages/client/cloud-tasks";
import { backendEndpoints } from "#/pages/client/endpoints";
import { createMemoryStore } from "#/pages/client/key-value-store";
import { UnreadableAnswerError } from "#/pages/client/request-error";
import { fetchAppsByService } from "#/pages/flow/workspace/connector-apps";
import {
  fetchPackageRows,
  searchRegistryPackages,
  searchScopedPackages,
} from "#/pages/flow/workspace/package-search";
import { RegistryPackageInfoCache } from "#/pages/flow/workspace/registry/package-info-cache";
import { PackageList } from "#/pages/flow/workspace/registry/package-list";
import { RegistryPackages } from "#/pages/flow/workspace/registry/registry-packages";
import { fetchStarredPackages, starPackage } from "#/pages/flow/workspace/starred-packages";
import { SpoiltCloud, type Use } from "./spoil-answers";

const task = { type: "serverless", packageName: "translator", packageVersion: "2.1.4" } as const;

const uses: readonly Use[] = [
  {
    name: "packages to look for",
    needs: ["data"],
    see: async () => {
      const list = new PackageList(cell("en"), { store: createMemoryStore() });
      await list.packages.reload();
      const state = list.packages.$.state$.peek();
      const rows = sectionRows([{ key: "all", isOpen: true, list }]);
      list.dispose();
      if (state.kind === "failed") throw state.error;
      return rows;
    },
  },
  {
    name: "the user's packages",
    needs: ["data"],
    see: async () => (await searchScopedPackages("starred", "", { language: "en" })).items,
  },
  { name: "blocks by name", needs: ["data"], see: () => fetchPackageRows(["translator", "weather"]) },
  {
    name: "a package",
    needs: ["packageName", "packageVersion", "blocks"],
    see: async () => {
      const info = await new RegistryPackageInfoCache().getPackageInfo("image-studio");
      return info!.blocks.map((block) => {
        const { groups, ungrouped } = groupInputHandleDefs(block.inputHandleDefs);
        const values = inputsOf(block).map((def) => [
          inputFieldKindOf(def.json_schema),
          shownFromStart(proposedValueOf(def, block.blockName, 0), def),
        ]);
        return [groups, ungrouped, values];
      });
    },
  },
  {
    name: "an installed package",
    needs: ["packageName", "packageVersion", "blocks"],
    see: async () => {
      const registry = new RegistryPackageInfoCache();
      let failure: unknown;
      const getPackageInfo: typeof registry.getPackageInfo = (...asked) =>
        registry.getPackageInfo(...asked).catch((error: unknown) => {
          failure = error;
          throw error;
        });
      const packages = new RegistryPackages(cell("en"), { registry: { getPackageInfo } });
      await new Promise<void>((resolve) => {
        packages.follow(cell({ "image-studio": "2.3.0" }), async () => resolve());
      });
      const files = [...packages.files.$.peek()];
      packages.dispose();
      if (failure) throw failure;
      return files;
    },
  },
  { name: "stars", needs: ["data", "data.data"], see: () => fetchStarredPackages() },
  {
    name: "connected services",
    needs: ["success", "data"],
    see: async () => {
      const apps = await fetchAppsByService(backendEndpoints.connectionURL, ["mail"]);
      if (!isRecord(apps)) throw new UnreadableAnswerError(); // for whoever asks, it stays unknown
      return Object.keys(apps);
    },
  },
  {
    name: "tasks",
    needs: ["tasks"],
    see: async () =>
      (await listServerlessTasks()).map((each) => [
        taskBlockOf(each)?.blockName,
        isTaskUnfinished(each),
        each.createdAt === undefined || formatTimeFromNow(each.createdAt, "en"),
      ]),
  },
  {
    name: "applets",
    see: async () => {
      const service = new AppletService({
        userId: "alex",
        lang$: cell("en"),
        cache: new AppletCache("alex", createMemoryStore()),
        latestTasksOf: async () => new Map(),
        findBlock: async () => undefined,
        prepareInputs: async (_, inputs) => inputs,
      });
      await service.load();
      const { applets$, state$ } = service.$;
      const [looks, state] = [applets$.peek().map(lookOf), state$.peek()];
      service.dispose();
      if (state.kind === "failed") throw state.error;
      return looks.map(({ title }) => title.trim());
    },
  },
  {
    name: "the last runs of applets",
    see: async () => [...(await getLatestTasks(["translator", "weather"])).values()].map(runStatusOf),
  },
  { name: "how many tasks there are", see: async () => [countDashboardTasks(await getTaskDashboard())] },
  {
    name: "a task and what it gives",
    needs: ["taskID", "status"],
    see: async () => {
      const taskId = await createCloudTask({ ...task, blockName: "translate-text" });
      return [await getTaskResult(taskId)];
    },
  },
];

test("an odd value in an answer spoils itself, and no list of packages or tasks", async () => {
  const cloud = await SpoiltCloud.start();
  await cloud.cloud.fault("cloud-tasks", { seconds: 0 });
  await cloud.cloud.fault("connectors", { connected: ["mail"] });
  for (const name of ["translator", "weather"]) {
    await starPackage(name);
    const applet = { id: name, packageId: "translator-2.1.4", blockName: "translate-text", title: "Tea" };
    const data = { ...applet, createdAt: 1, presetInputs: { text: null }, forgetInputs: ["language"] };
    await callProcedure("createApplet", { appletId: name, data });
    await createCloudTask({ type: "applet", appletID: name });
    await createCloudTask({ ...task, blockName: "translate-text", inputValues: { text: null } });
  }
  await searchRegistryPackages(""); // who has made packages is asked for once
  const losses = [];
  for (const use of uses) losses.push(...(await cloud.findLosses(use)));
  expect(losses).toEqual([]);
});
