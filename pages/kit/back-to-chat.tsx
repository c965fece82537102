import type { ReactNode } from "react";
import { useLocation, useNavigate } from "react-router";
import { resolveBackToChatPath } from "#/pages/client/routes";
import { Button } from "./button";
import { useLayoutOutletContext } from "./layout-outlet-context";
import { useTranslate } from "./use-translate";
import styles from "./back-to-chat.module.css";

interface BackToChatProps {
  /** What the page is for. */
  readonly children: ReactNode;
}

/** The head of a page that takes the whole window: the way back to where one came from, or else to the conversation. */
export function BackToChat({ children }: BackToChatProps) {
  const t = useTranslate();
  const navigate = useNavigate();
  const layout = useLayoutOutletContext();
  const state = useLocation().state as { readonly backToChatPath?: unknown } | null;
  const goBack = () =>
    navigate(
      resolveBackToChatPath({
        stateBackToChatPath: state?.backToChatPath,
        currentConversationId: layout?.currentConversationId(),
      }),
    );
  return (
    <header className={styles.head}>
      <Button variant="quiet" icon="i-hugeicons:arrow-left-02" onClick={() => void goBack()}>
        {t("billing.backToChat")}
      </Button>
      <p>{children}</p>
    </header>
  );
}
