import type { HandleSurroundings } from "#/pages/flow/handles/handle-source";
import type { BlockMeta } from "#/pages/flow/model/package/node-meta";
import type { BlockInfo } from "#/pages/flow/model/package/shared-block";
import type { IdeService } from "#/pages/flow/workspace/ide-service";
import type { OpenProject } from "#/pages/flow/workspace/project/open-project";
import type { DesignerStore } from "./designer-store";
import type { CanvasNodeStore, SectionSet } from "./graph/canvas-node-store";
import type { EdgeFault, SchemaComparison } from "./graph/edge-fault";
import type { NodeStore } from "./graph/node-store";

/** The two nodes that stand for what a subflow or slotflow takes and gives. */
export const flowEnds = ["input", "output"] as const;
export type FlowEnd = (typeof flowEnds)[number];

/** Makes the sections of whatever stands on the canvas of one designer. */
export interface SectionMaker {
  ofNode(node: NodeStore, block: BlockMeta): SectionSet;
  ofEnd(node: CanvasNodeStore, end: FlowEnd): SectionSet;
  /** Of a subflow as the block that others see. */
  ofSelf(node: CanvasNodeStore): SectionSet;
}

/** What all designers of an open project work with. */
export interface DesignerServices {
  readonly project: OpenProject;
  readonly ide: IdeService;
  readonly handles: HandleSurroundings;
  readonly createSections: (designer: DesignerStore) => SectionMaker;
  /** What the registry tells of a block; nothing when there is none. */
  readonly findRegistryBlock: (packageId: string, blockName: string) => Promise<BlockInfo | undefined>;
  /** Whether all that one schema describes fits another; answers what is wrong. */
  readonly compareSchemas: (comparison: SchemaComparison) => Promise<EdgeFault | undefined>;
}
