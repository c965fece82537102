/*
 * Shows the growing thoughts of the assistant in a fold card that is marked as in progress, under
 * the bubble's own title or a general one.
 */
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { TextLines } from "#/pages/preview/plain-text";
import type { ThinkingBubble } from "./bubble";
import { FoldCard } from "./fold-card";
import { useIsSettled } from "./use-is-settled";
import styles from "./thinking-card.module.css";

/** What the assistant thinks, while it thinks. */
export function ThinkingCard({ bubble: { text$, title, icon } }: { readonly bubble: ThinkingBubble }) {
  const t = useTranslate();
  const isShown = useIsSettled();
  const text = useValue(text$);
  // Stands below the hooks on purpose: React needs the same hooks to run on every render, whether
  // or not the card is shown yet.
  if (!isShown) return null;
  return (
    <FoldCard
      title={title || t("chat.think.thinking")}
      icon={icon ?? "i-hugeicons:idea-01"}
      status="in-progress"
      className={styles.card}
    >
      <TextLines text={text} />
    </FoldCard>
  );
}
