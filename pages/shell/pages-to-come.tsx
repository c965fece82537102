import { ChatTopBar, DesktopAppTopBar } from "#/pages/kit/top-bar";
import { useTranslate } from "#/pages/kit/use-translate";
import type { PageTextKey } from "#/texts/page-texts";
import { MessagePage } from "./message-page";

/** The pages that aren't built yet. Each goes from here when its own page takes its place in the route table. */
export const pagesToCome = {
  gallery: <ChatPageToCome title="chat.sider.gallery" />,
  imageGuide: <ChatPageToCome title="chat.sider.image-guide" />,
  skills: <ChatPageToCome title="skills.title" />,
  invite: <PageToCome title="creditInvite.navTitle" />,
  try: <PageToCome title="try.title" />,
  applets: <PageToCome title="applets.title" />,
  secrets: <PageToCome title="secretsTitle" />,
  credentialCallback: <PageToCome title="secretsTitle" />,
  billing: <PageToCome title="billing.navTitle" />,
  webIde: <PageToCome title="webIde.title" />,
};

interface PageToComeProps {
  readonly title: PageTextKey;
}

function ChatPageToCome({ title }: PageToComeProps) {
  const t = useTranslate();
  return (
    <>
      <ChatTopBar title={t(title)} />
      <MessagePage title={t(title)}>{t("chatWeb.unimplemented")}</MessagePage>
    </>
  );
}

function PageToCome({ title }: PageToComeProps) {
  const t = useTranslate();
  return (
    <DesktopAppTopBar title={t(title)}>
      <MessagePage title={t(title)}>{t("chatWeb.unimplemented")}</MessagePage>
    </DesktopAppTopBar>
  );
}
