/*
 * Tells the user that there is no connection, with a hint and whatever control the caller passes
 * in for another attempt.
 */
import type { ReactNode } from "react";
import { useTranslate } from "#/pages/kit/use-translate";
import { MessagePage } from "./message-page";

/** `action` tries again. */
export function CannotConnectPage({ action }: { readonly action: ReactNode }) {
  const t = useTranslate();
  return (
    <MessagePage icon="i-hugeicons:wifi-disconnected-01" title={t("jol.cannotConnect.title")} action={action}>
      {t("chat.skills.error.loadPackagesHint")}
    </MessagePage>
  );
}
