/*
 * Shows instructions with a masked session token, and puts the real token into what is copied.
 * agentInstructions makes two texts from one token: `displayed` for the screen and `copied` for
 * the button. A selection copied by hand goes through copyWithToken instead, which replaces the
 * mask. While loading, a skeleton stands in for the text; without a token a text for the empty
 * state appears and the copy button is disabled.
 */
import type { ClipboardEvent } from "react";
import { deployment } from "#/pages/client/deployment";
import { Button } from "#/pages/kit/button";
import { Skeleton } from "#/pages/kit/skeleton";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { agentInstructions, maskToken } from "../../data/image-guide-token";
import styles from "./image-guide-code-panel.module.css";

interface ImageGuideCodePanelProps {
  readonly sessionToken?: string;
  readonly isLoading: boolean;
  /** Gets another token; absent for a guest. */
  readonly onRegenerate?: () => void;
}

/** What the user pastes into an agent elsewhere. On the screen the token in it can't be read. */
export function ImageGuideCodePanel(props: ImageGuideCodePanelProps) {
  const { sessionToken, isLoading, onRegenerate } = props;
  const t = useTranslate();
  const copy = useCopy();
  // Only scheme, host and port are kept, so a path or a trailing slash in the configured URL
  // doesn't get into the text. `new URL` throws if that URL isn't absolute.
  const productSite = new URL(deployment().productSiteURL).origin;
  const text = t("chatWeb.imageGuide.agentPrompt", { productSite });
  const instructions = sessionToken ? agentInstructions(text, sessionToken) : undefined;

  return (
    <section className={styles.panel}>
      <header className={styles.head}>
        <div className={styles.text}>
          <h2>{t("chatWeb.imageGuide.promptTitle")}</h2>
          <p>{t("chatWeb.imageGuide.promptDescription")}</p>
        </div>
        <Button icon="i-hugeicons:refresh" busy={isLoading} disabled={!onRegenerate} onClick={onRegenerate}>
          {t("chatWeb.imageGuide.regenerate")}
        </Button>
        <Button
          variant="primary"
          icon="i-hugeicons:copy-01"
          disabled={!instructions}
          onClick={() => instructions && void copy(instructions.copied)}
        >
          {t("copy")}
        </Button>
      </header>
      {isLoading ? (
        <div className={styles.code} role="status" aria-label={t("chatWeb.imageGuide.loadingToken")}>
          <Skeleton lines={4} />
        </div>
      ) : (
        <pre className={styles.code} onCopy={(event) => sessionToken && copyWithToken(event, sessionToken)}>
          {instructions?.displayed ?? t("chatWeb.imageGuide.empty")}
        </pre>
      )}
    </section>
  );
}

/** Who selects a part of the text and copies it gets the token that works. */
function copyWithToken(event: ClipboardEvent, token: string): void {
  // Only a whole mask is replaced. A selection that begins or ends inside it is copied as it is
  // shown.
  const selected = String(getSelection());
  // The replacement is a function, because in a plain string replaceAll would read sequences such
  // as `$&` as patterns and change the token.
  event.clipboardData.setData(
    "text/plain",
    selected.replaceAll(maskToken(token), () => token),
  );
  // Without this the browser would copy the selection itself, mask included, and ignore the data
  // set above.
  event.preventDefault();
}
