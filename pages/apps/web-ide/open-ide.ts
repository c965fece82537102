import type { Readable } from "#/base/cell";
import type { DisposableBag } from "#/base/lifetime";
import { ReactiveMap } from "#/base/reactive-map";
import { Designers } from "#/pages/designer/blocks/designers";
import type { VaultContents } from "#/pages/flow/handles/vault-fault";
import { SchemaChecks } from "#/pages/flow/model/schema-check/schema-checks";
import { type OpenProject, openProject } from "#/pages/flow/workspace/project/open-project";
import type { ProjectsService } from "#/pages/flow/workspace/project/projects-service";
import { registryPackageInfoCache } from "#/pages/flow/workspace/registry/package-info-cache";
import type { BlockRuns } from "./block-run";
import { type AssistantNews, followAssistant } from "./follow-assistant";
import { Ide } from "./ide";

/** A project with all that its page works with. */
export interface OpenIde {
  readonly ide: Ide;
  readonly project: OpenProject;
  readonly designers: Designers;
}

interface OpenIdeOptions {
  readonly projects: ProjectsService;
  readonly projectId: string;
  readonly language$: Readable<string>;
  readonly vault: VaultContents;
  readonly runs: BlockRuns;
  readonly assistant: AssistantNews;
  /** Emptying it closes the project, also while it is still being opened. */
  readonly bag: DisposableBag;
}

export async function openIde({ vault, runs, assistant, bag, ...options }: OpenIdeOptions): Promise<OpenIde> {
  const { language$, projectId } = options;
  const project = await openProject({ ...options, bag });
  bag.add(followAssistant(project.project, assistant));
  const ide = new Ide(projectId, runs);
  bag.add(project.project.onJoined(({ moved }) => ide.follow(moved)));
  const schemas = bag.add(new SchemaChecks());
  const designers = new Designers({
    project,
    ide,
    handles: {
      language$,
      vault,
      pathExists: new ReactiveMap(),
      // A run in the cloud has other files than this machine.
      checkPathExists: () => Promise.resolve(true),
      checkBySchema: (question) => schemas.check(question),
    },
    findRegistryBlock: (packageId, blockName) =>
      registryPackageInfoCache.getBlockInfoByPackageId(packageId, blockName, language$.peek()),
    // Nobody here can compare whole schemas, so what might fit may be connected.
    compareSchemas: () => Promise.resolve(undefined),
  });
  bag.add(designers);
  return { ide, project, designers };
}
