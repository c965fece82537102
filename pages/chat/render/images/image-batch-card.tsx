/*
 * Builds one gallery out of a batch: the images that have come, a progress plate for each item
 * without one, and a tile at the end if there is an error. The loop turns the chosen items into
 * places, where a number points into the flat list of images and an object brings content of its
 * own. PictureGallery gets both lists, so they have to agree in order.
 */
import { useTranslate } from "#/pages/kit/use-translate";
import { type GalleryPlace, PictureGallery } from "#/pages/preview/pictures/picture-gallery";
import type { ImageBatchCall } from "../../data/conversations/messages/image-call";
import type { ToolCallBubble } from "../bubble";
import { selectBatchDisplayItems } from "./batch-display";
import { knownFailureMessage } from "./failure-message";
import { ImagePlate } from "./image-plate";
import { pendingProgressDurationMs } from "./pending-progress";
import { RetryImagesButton } from "./retry-images-button";
import styles from "./image-batch-card.module.css";
import frame from "./image-card.module.css";

interface ImageBatchCardProps {
  readonly bubble: ToolCallBubble;
  readonly batch: ImageBatchCall;
}

const placeTestId = "connector-image-batch-result-slot";

/** Images that are made together. Each takes its place as soon as it is there. */
export function ImageBatchCard({ bubble, batch }: ImageBatchCardProps) {
  const { items, errorText } = selectBatchDisplayItems(batch.items, bubble.errorText);
  // Flattened in the order of the items, because the loop below counts through this list by the
  // same order.
  const images = items.flatMap(({ result }) => result.imagePreviews);
  const places: GalleryPlace[] = [];
  let shown = 0;
  for (const { key, result } of items) {
    // Items with 2, 0 and 1 images give the places 0, 1, a pending plate, 2. The counter moves
    // only for images, so it stays a valid index into the list.
    for (const _ of result.imagePreviews) places.push(shown++);
    if (result.imagePreviews.length > 0) continue;
    const [index] = key.split(":", 1);
    // The call and the item together name the progress, so each plate finds its own start again on
    // a later render. The duration is hashed from the same key and therefore stays the same too.
    const progressKey = `${bubble.call.id}:image_generation_submit_batch:${index}`;
    const durationMs = pendingProgressDurationMs(progressKey);
    const marks = { "data-testid": placeTestId, "data-task-status": result.status };
    const content = <ImagePlate progressKey={progressKey} durationMs={durationMs} marks={marks} />;
    places.push({ key: `${index}:pending`, content });
  }
  // The tile comes after the items, so images that were made remain visible beside the error.
  if (errorText !== undefined) {
    const content = <BatchFailure errorText={errorText} userMessageId={bubble.userMessageId} />;
    places.push({ key: "batch:error", content });
  }
  return (
    <div className={frame.card} data-testid="connector-image-batch-result-card">
      <PictureGallery
        pictures={images}
        places={places}
        testId="connector-result-image"
        placeTestId={placeTestId}
      />
    </div>
  );
}

interface BatchFailureProps {
  readonly errorText: string;
  readonly userMessageId: string;
}

function BatchFailure({ errorText, userMessageId }: BatchFailureProps) {
  const t = useTranslate();
  const message = knownFailureMessage(errorText, t) ?? t("chat.connectorAsyncAction.finalFailureMessage");
  return (
    <div className={styles.place} data-testid={placeTestId} data-slot-kind="error">
      <div role="alert" className={styles.failure} data-testid="connector-result-error-tile">
        <p title={message} data-testid="connector-image-batch-result-error">
          {message}
        </p>
        <RetryImagesButton userMessageId={userMessageId} />
      </div>
    </div>
  );
}
