/*
 * Describes which skills a user's conversations may use: a choice among the built-in ones, and the
 * packages that the user installed. The stored records, the inputs and the patches share the same
 * pieces, so names are trimmed and repeats dropped by one rule wherever these are parsed.
 */
import { z } from "zod";
import { patch, Time } from "./fields";

/**
 * Trimming comes before the length check, so " plot " passes as "plot" and "  " is refused. The
 * list itself may be empty.
 */
const skillNames = z.array(z.string().trim().min(1, "built-in skill name must not be empty"));

/** Which of the built-in skills a user's conversations may use. */
export const BuiltInSkillsConfig = z.discriminatedUnion("mode", [
  z.object({ mode: z.literal("all") }),
  z.object({ mode: z.literal("include"), skillNames }),
  z.object({ mode: z.literal("exclude"), skillNames }),
]);
export type BuiltInSkillsConfig = z.infer<typeof BuiltInSkillsConfig>;

export const UserConfig = z.object({
  userId: z.string(),
  builtInSkills: BuiltInSkillsConfig.optional(),
  createdAt: Time,
  updatedAt: Time,
});
export type UserConfig = z.infer<typeof UserConfig>;

export const UserConfigPatch = patch(
  "user config",
  z.object({ builtInSkills: BuiltInSkillsConfig.optional(), updatedAt: Time.optional() }),
);

/** Skills without repeats, the first of each kept. */
const EnabledSkills = z.array(z.string()).transform((names) => [...new Set(names)]);

/** A package of skills that the user installed. */
export const SkillPackageRecord = z.object({
  packageName: z.string(),
  userId: z.string(),
  version: z.string(),
  enabledSkills: EnabledSkills,
  createdAt: Time,
  updatedAt: Time,
});
export type SkillPackageRecord = z.infer<typeof SkillPackageRecord>;

export const SkillPackageInput = z.object({
  packageName: z.string(),
  version: z.string(),
  enabledSkills: EnabledSkills.default([]),
});

/**
 * Unlike the input, this gives `enabledSkills` no default: a patch of the version alone must not
 * bring an empty list with it.
 */
export const SkillPackagePatch = patch(
  "skill package",
  z.object({
    version: z.string().optional(),
    enabledSkills: EnabledSkills.optional(),
    updatedAt: Time.optional(),
  }),
);
