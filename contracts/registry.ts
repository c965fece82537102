import { z } from "zod";

/** An input or output of a block, as manifests hold it. */
const HandleDef = z.looseObject({
  handle: z.string(),
  description: z.string().optional(),
  json_schema: z.record(z.string(), z.json()).optional(),
  value: z.json().optional(),
  nullable: z.boolean().optional(),
});
export type HandleDef = z.infer<typeof HandleDef>;

/** Heads the handles that follow it. */
const HandleGroup = z.object({ group: z.string(), collapsed: z.boolean().optional() });
const HandleList = z.array(z.union([HandleDef, HandleGroup]));

/** Of a subflow. One of the type "slot_node" stands for what users of the block fill in. */
const NodeInfo = z.looseObject({
  type: z.string(),
  nodeId: z.string(),
  title: z.string().optional(),
  description: z.string().optional(),
});

const BlockInfo = z.object({
  type: z.enum(["task", "subflow"]),
  blockName: z.string(),
  title: z.string(),
  description: z.string(),
  icon: z.string(),
  inputHandleDefs: HandleList,
  outputHandleDefs: HandleList,
  /** Whether nodes may add inputs of their own, or what these look like. */
  additionalInputs: z.union([z.boolean(), HandleDef]).optional(),
  additionalInputDefs: z.array(HandleDef).optional(),
  additionalOutputs: z.union([z.boolean(), HandleDef]).optional(),
  additionalOutputDefs: z.array(HandleDef).optional(),
  /** What runs a task block. */
  executorName: z.string().optional(),
  nodes: z.array(NodeInfo).optional(),
});

/** A package as the registry describes it in one language. Clients add the ids that follow from its name and version. */
export const PackageInfo = z.object({
  packageName: z.string(),
  packageVersion: z.string(),
  title: z.string(),
  description: z.string(),
  icon: z.string(),
  repositoryUrl: z.string().optional(),
  readmeUrl: z.string().optional(),
  /** In the language that was asked for. */
  readmeLocalizedUrl: z.string().optional(),
  blocks: z.array(BlockInfo),
});
export type PackageInfo = z.infer<typeof PackageInfo>;
