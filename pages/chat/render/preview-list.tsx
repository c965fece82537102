/*
 * Lists the entries of a preview bubble as plain cards, each with its title and data, in the order
 * that `plainCardsOf` gives.
 */
import { useTranslate } from "#/pages/kit/use-translate";
import type { PreviewBubble } from "./bubble";
import { PlainDataCard } from "./plain-data-card";
import { plainCardsOf } from "./plain-card";
import styles from "./preview-list.module.css";

/** Things to look at, one below the other. */
export function PreviewList({ bubble }: { readonly bubble: PreviewBubble }) {
  const t = useTranslate();
  // Cards carry no id, so their position is the key.
  return (
    <div className={styles.list}>
      {plainCardsOf(bubble, t).map((card, index) => (
        <PlainDataCard key={index} {...card} />
      ))}
    </div>
  );
}
