import { WhenSeen } from "#/pages/kit/when-seen";
import type { PreviewPlace } from "#/pages/preview/preview-kind";
import { previewOf } from "#/pages/preview/preview-kinds";
import type { PreviewBubble } from "./bubble";
import styles from "./previews.module.css";

/** A page among them takes a process of its own. */
const previewsAtOnce = 5;

const answer: PreviewPlace = { kind: "answer" };

/** What a reply has to show. */
export function Previews({ bubble }: { readonly bubble: PreviewBubble }) {
  return (
    <div className={styles.previews}>
      {Object.entries(bubble.previews).map(([key, payload], index) => (
        <WhenSeen key={key} isFarOff={index >= previewsAtOnce} lines={10}>
          <div>{previewOf(payload, answer)?.view}</div>
        </WhenSeen>
      ))}
    </div>
  );
}
