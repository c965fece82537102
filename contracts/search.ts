import { z } from "zod";
import { AgentRecord } from "./chat-data/agent";

/** Where the next page begins; absent on the last one. */
const next = z.union([z.string(), z.number()]).optional();

export const AgentPage = z.object({ data: z.array(AgentRecord), next });
export type AgentPage = z.infer<typeof AgentPage>;

/** What a card shows of a package. */
const PackageSummary = z.object({
  name: z.string(),
  displayName: z.string(),
  description: z.string(),
  icon: z.string(),
});

export const PackageRow = PackageSummary.extend({
  version: z.string(),
  visibility: z.enum(["public", "private"]),
  isTemplate: z.boolean(),
  /** Absent as long as nobody has fetched it. */
  downloadCount: z.int().optional(),
  /** Milliseconds since the epoch. */
  updateTime: z.number(),
  maintainerIds: z.array(z.string()),
  blocks: z.array(
    z.object({
      name: z.string(),
      title: z.string(),
      description: z.string(),
      icon: z.string(),
      type: z.enum(["task", "subflow"]),
    }),
  ),
  /** Further fields, the structured ones as JSON text. */
  extra: z.object({
    repositoryUrl: z.string().optional(),
    blocks: z.string().optional(),
    maintainers: z.string().optional(),
    platform: z.string().optional(),
  }),
});
export type PackageRow = z.infer<typeof PackageRow>;

export const PackagePage = z.object({ data: z.array(PackageRow), next });
export type PackagePage = z.infer<typeof PackagePage>;

/** A package whose skills fit what was searched for. */
export const SkillPackageHit = z.object({
  packageName: z.string(),
  packageVersion: z.string().optional(),
  title: z.string().optional(),
  description: z.string().optional(),
  /** When the skills apply. */
  when: z.string().optional(),
  score: z.number().optional(),
});
export type SkillPackageHit = z.infer<typeof SkillPackageHit>;
