/*
 * Maps the procedures for skill packages and user configuration onto two kinds of owned records.
 * Each handler passes on the user id it is given, so records are kept and found under that user.
 * Packages are keyed by their name, while the configuration is one record keyed by the user's own
 * id.
 */
import type { SkillPackageRecord, UserConfig } from "#/contracts/chat-data/skill";
import { OwnedRecords } from "../chat-data/owned-records";
import type { Procedures } from "../chat-data/procedures";
import type { CloudContext } from "../service";

/** The user's own skills, and which of the built-in ones are switched on. */
export function skillProcedures(context: CloudContext) {
  const skillPackages = new OwnedRecords<SkillPackageRecord>(context, "skill-package");
  const configs = new OwnedRecords<UserConfig>(context, "user-config");
  // The first request creates an empty configuration, so even a read may write.
  const configOf = (userId: string) => configs.of(userId).get(userId) ?? configs.create(userId, userId, {});
  return {
    createSkillPackage: (input, userId) => skillPackages.create(userId, input.packageName, input),
    getSkillPackage: ({ packageName }, userId) => skillPackages.get(userId, packageName),
    listSkillPackages: (page, userId) => skillPackages.list(userId, page),
    updateSkillPackage: ({ packageName, updates }, userId) =>
      skillPackages.update(userId, packageName, updates),
    deleteSkillPackage: ({ packageName }, userId) => skillPackages.delete(userId, packageName),

    getUserConfig: (_, userId) => configOf(userId),
    updateUserConfig: ({ updates }, userId) => {
      // Called for its side effect: an update may come before any read, and this makes sure there
      // is a record to change.
      configOf(userId);
      return configs.update(userId, userId, updates);
    },
  } satisfies Partial<Procedures>;
}
