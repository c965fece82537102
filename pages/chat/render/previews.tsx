import type { PreviewPlace } from "#/pages/preview/preview-kind";
import { previewOf } from "#/pages/preview/preview-kinds";
import type { PreviewBubble } from "./bubble";
import styles from "./previews.module.css";

const answer: PreviewPlace = { kind: "answer" };

/** What a reply has to show. */
export function Previews({ bubble }: { readonly bubble: PreviewBubble }) {
  return (
    <div className={styles.previews}>
      {Object.entries(bubble.previews).map(([key, payload]) => (
        <div key={key}>{previewOf(payload, answer)?.view}</div>
      ))}
    </div>
  );
}
