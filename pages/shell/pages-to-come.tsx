import { routes } from "#/pages/client/routes";
import type { PageRecord } from "#/pages/kit/page-record";
import { useTranslate } from "#/pages/kit/use-translate";
import { MessagePage } from "./message-page";

/** The pages that aren't built yet. Each goes from here when its own room describes it. */
export const pagesToCome: readonly PageRecord[] = [pageToCome([routes.applets], "applets.title")];

function pageToCome(
  paths: PageRecord["paths"],
  title: PageRecord["title"],
  layout: PageRecord["layout"] = "application",
): PageRecord {
  function PageToCome() {
    const t = useTranslate();
    return (
      <MessagePage icon="i-hugeicons:hourglass" title={t(title)}>
        {t("chatWeb.unimplemented")}
      </MessagePage>
    );
  }
  return { paths, title, layout, load: async () => PageToCome };
}
