import type { PageTranslate } from "#/texts/page-texts";

/** Names the skill before what is written already, in place of one that was chosen earlier. */
export function beginWithSkill(title: string, written: string, t: PageTranslate): string {
  const [before, after] = t("chatWeb.builtInSkills.usePrompt", { title: "\n" }).split("\n") as [
    string,
    string,
  ];
  const end = written.startsWith(before) ? written.indexOf(after, before.length) : -1;
  const ownWords = end < 0 ? written : written.slice(end + after.length);
  return before + title + after + ownWords;
}
