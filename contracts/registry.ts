import { z } from "zod";

/** An input or output of a block. */
const HandleDef = z.object({
  handle: z.string(),
  description: z.string().optional(),
  json_schema: z.record(z.string(), z.json()).optional(),
});
export type HandleDef = z.infer<typeof HandleDef>;

const BlockInfo = z.object({
  type: z.enum(["task", "subflow"]),
  blockName: z.string(),
  title: z.string(),
  description: z.string(),
  icon: z.string(),
  inputHandleDefs: z.array(HandleDef),
  outputHandleDefs: z.array(HandleDef),
});

/** A package as the registry describes it in one language. Clients add the ids that follow from its name and version. */
export const PackageInfo = z.object({
  packageName: z.string(),
  packageVersion: z.string(),
  title: z.string(),
  description: z.string(),
  icon: z.string(),
  repositoryUrl: z.string().optional(),
  blocks: z.array(BlockInfo),
});
export type PackageInfo = z.infer<typeof PackageInfo>;
