/*
 * Tells the user that an address leads nowhere, and offers a link home that the router follows
 * without loading the document anew.
 */
import { Link } from "react-router";
import { useTranslate } from "#/pages/kit/use-translate";
import { MessagePage } from "./message-page";

export function NotFoundPage() {
  const t = useTranslate();
  return (
    <MessagePage
      icon="i-hugeicons:search-remove"
      title={t("chatWeb.notFound")}
      action={<Link to="/">{t("chatWeb.gotoHome")}</Link>}
    >
      {t("chatWeb.notFoundContent")}
    </MessagePage>
  );
}
