import { useTranslate } from "#/pages/kit/use-translate";
import type { PageTextKey } from "#/texts/page-texts";
import { MessagePage } from "./message-page";

/** The pages that aren't built yet. Each goes from here when its own page takes its place in the route table. */
export const pagesToCome = {
  chat: <PageToCome title="chat.title" />,
  gallery: <PageToCome title="chat.sider.gallery" />,
  imageGuide: <PageToCome title="chat.sider.image-guide" />,
  invite: <PageToCome title="creditInvite.navTitle" />,
  skills: <PageToCome title="skills.title" />,
  try: <PageToCome title="try.title" />,
  applets: <PageToCome title="applets.title" />,
  secrets: <PageToCome title="secretsTitle" />,
  credentialCallback: <PageToCome title="secretsTitle" />,
  settings: <PageToCome title="settings.title" />,
  billing: <PageToCome title="billing.title" />,
  webIde: <PageToCome title="webIde.title" />,
};

function PageToCome({ title }: { readonly title: PageTextKey }) {
  const t = useTranslate();
  return <MessagePage title={t(title)}>{t("chatWeb.unimplemented")}</MessagePage>;
}
