import { cell } from "#/base/cell";
import { DisposableBag } from "#/base/lifetime";
import { sleep } from "#/base/sleep";
import { workspacePath } from "#/pages/client/workspace-paths";
import { FaultyCloud } from "./faulty-cloud";
import { openProject } from "./open-project";
import { ProjectsService } from "./projects-service";

type Options = Partial<Parameters<typeof openProject>[0]>;

/** Opens a project with these files, each under its path in the workspace. Close it at the end. */
export async function openTestProject(texts: Readonly<Record<string, string>>, options: Options = {}) {
  const files = Object.entries(texts).map(([path, text]) => [workspacePath(path), text]);
  const { call } = new FaultyCloud(Object.fromEntries(files) as typeof texts);
  const projects = new ProjectsService("user", { call });
  const bag = new DisposableBag();
  const registry = { getPackageInfo: async () => undefined };
  const common = { projects, projectId: "project", language$: cell("en"), bag, registry };
  const project = await openProject({ ...common, ...options });
  const close = async () => {
    bag.dispose();
    projects.dispose();
    await sleep(0); // the last changes are still being sent
  };
  return { ...project, close };
}
