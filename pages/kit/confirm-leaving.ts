import { countUnfinished, giveUpWork } from "#/pages/client/unfinished-work";
import type { PageTranslate } from "#/texts/page-texts";
import { askWhether } from "./confirmation";

/** Asks before something ends the page in which files are still being uploaded. Answers whether it may. */
export async function confirmLeaving(action: string, t: PageTranslate): Promise<boolean> {
  const count = countUnfinished();
  if (count === 0) return true;
  const isConfirmed = await askWhether({
    title: t("storage.leave-uploads"),
    object: t("storage.unfinished-uploads", { count }),
    consequence: t("storage.leave-uploads-consequence"),
    action,
    danger: true,
  });
  if (isConfirmed) await giveUpWork();
  return isConfirmed;
}
