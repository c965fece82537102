import type { User } from "#/pages/client/records/user";
import type { PageTranslate } from "#/texts/page-texts";

/** What users see of their own account, in this order. */
export const accountFields = [
  { name: "uid", label: "settings.accountUserId" },
  { name: "username", label: "settings.accountUsername" },
  { name: "nickname", label: "settings.accountNickname" },
  { name: "email", label: "settings.accountEmail" },
] as const;

/** The account as text to paste into a message, a line for each field. */
export function formatAccountInfo(user: User, t: PageTranslate): string {
  return accountFields
    .map(({ name, label }) => `${t(label)}: ${user[name].trim() || t("settings.accountEmptyValue")}`)
    .join("\n");
}
