import {
  kindReader,
  listReader,
  needed,
  otherwise,
  type Read,
  recordReader,
  textOf,
  timeOf,
} from "#/base/read-fields";

const skillNames = needed(listReader(textOf));

/** Which of the built-in skills a user's conversations may use. */
export type BuiltInSkillsConfig = Read<typeof readBuiltInSkills>;
export const readBuiltInSkills = kindReader("mode", {
  all: {},
  include: { skillNames },
  exclude: { skillNames },
});

/** A package of skills that the user installed. */
export type SkillPackageRecord = Read<typeof readSkillPackage>;
export const readSkillPackage = recordReader({
  packageName: needed(textOf),
  version: otherwise(textOf, "-"),
  enabledSkills: otherwise(listReader(textOf), []),
  createdAt: timeOf,
  updatedAt: timeOf,
});
