/*
 * Opens a test project and builds around it the services a designer asks for, so that stores can
 * be made for its flows. Paths, blocks and schema comparisons get fixed answers, while schema
 * checks run the real function. The project has to be open before the services are built, since
 * they hold it.
 */
import { cell } from "#/base/cell";
import { emptyFrozenArray } from "#/base/empty-frozen-array";
import { noop } from "#/base/noop";
import { ReactiveMap } from "#/base/reactive-map";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import { checkBySchema } from "#/pages/flow/model/schema-check/check-by-schema";
import type { IdeService } from "#/pages/flow/workspace/ide-service";
import type { OpenProject } from "#/pages/flow/workspace/project/open-project";
import { openTestProject } from "#/pages/flow/workspace/project/test-project";
import type { DesignerServices } from "./designer-services";
import { DesignerStore } from "./designer-store";

const noSections = () => ({ sections$: cell(emptyFrozenArray), dispose: noop });

/** What designers of an open project work with in tests: nodes have no sections, and nothing is asked elsewhere. */
export function designerServices(project: OpenProject): DesignerServices {
  const ide: IdeService = { openResource: async () => {}, replaceWorkspaceEditorUri: async () => {} };
  return {
    project,
    ide,
    handles: {
      language$: cell("en"),
      pathExists: new ReactiveMap(),
      checkPathExists: () => Promise.resolve(true),
      // The check runs at once and its answer is wrapped. If it throws, it does so at the call,
      // not as a rejected promise.
      checkBySchema: (question) => Promise.resolve(checkBySchema(question)),
    },
    createSections: () => ({ ofNode: noSections, ofEnd: noSections, ofSelf: noSections }),
    findRegistryBlock: () => Promise.resolve(undefined),
    compareSchemas: () => Promise.resolve(undefined),
  };
}

/** Opens a project for designers, in which nodes have no sections unless `services` brings some. */
export async function openTestDesigners(
  texts: Readonly<Record<string, string>>,
  services: Partial<DesignerServices> = {},
  options?: Parameters<typeof openTestProject>[1],
) {
  const project = await openTestProject(texts, options);
  const { packageMeta } = project.workspace;
  // The spread is shallow: a `handles` brought by the caller replaces the whole default one, its
  // schema check included.
  const all: DesignerServices = { ...designerServices(project), ...services };
  // Each call makes a new store over the same services. Without an argument the project needs a
  // flow named `main`, looked up at the time of the call.
  const open = (flow: FlowLike | undefined = packageMeta.flows.byName.peek("main")) =>
    new DesignerStore(flow!, all);
  return { project, packageMeta, services: all, open };
}
