import { use } from "react";
import { InSteps } from "#/pages/kit/in-steps";
import { WhenSeen } from "#/pages/kit/when-seen";
import { CrowdedContext } from "#/pages/preview/markdown/crowded-context";
import type { PreviewPlace } from "#/pages/preview/preview-kind";
import { previewOf } from "#/pages/preview/preview-kinds";
import type { PreviewBubble } from "./bubble";
import styles from "./previews.module.css";

/** Further ones are drawn when one comes near: charts and tables take their time. */
const previewsAtOnce = 5;
const previewLines = 10;

const answer: PreviewPlace = { kind: "answer" };

/** What a reply has to show. */
export function Previews({ bubble }: { readonly bubble: PreviewBubble }) {
  const isCrowded = use(CrowdedContext);
  return (
    <div className={styles.previews}>
      <InSteps
        items={Object.entries(bubble.previews)}
        lines={previewLines}
        draw={([key, payload], index) => (
          <WhenSeen key={key} isFarOff={isCrowded || index >= previewsAtOnce} lines={previewLines}>
            <div>{previewOf(payload, answer)?.view}</div>
          </WhenSeen>
        )}
      />
    </div>
  );
}
