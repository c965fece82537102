import { fieldsOf, listOf } from "#/base/read-fields";
import type { PreviewPayload } from "#/pages/client/records/part";
import { InSteps } from "#/pages/kit/in-steps";
import type { PreviewPlace } from "#/pages/preview/preview-kind";
import { previewOf } from "#/pages/preview/preview-kinds";
import type { PreviewBubble } from "./bubble";
import { HeavyPiece } from "./heavy-piece";
import styles from "./previews.module.css";

/** As high as tables of more than a few rows are. */
const previewLines = 18;

/** Of wide tables there are fewer at once. */
function weightOf({ type, data }: PreviewPayload): number {
  return type === "table" && listOf(fieldsOf(data).columns).length > 20 ? 10 : 4;
}

const answer: PreviewPlace = { kind: "answer" };

/** What a reply has to show. */
export function Previews({ bubble }: { readonly bubble: PreviewBubble }) {
  return (
    <div className={styles.previews}>
      <InSteps
        items={Object.entries(bubble.previews)}
        lines={previewLines}
        draw={([key, payload]) => (
          <div key={key}>
            <HeavyPiece weight={weightOf(payload)} lines={previewLines}>
              <Preview payload={payload} />
            </HeavyPiece>
          </div>
        )}
      />
    </div>
  );
}

const Preview = ({ payload }: { readonly payload: PreviewPayload }) => previewOf(payload, answer)?.view;
