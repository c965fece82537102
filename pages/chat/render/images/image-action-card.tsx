/*
 * Takes an image action through its looks: a plate with progress while it is pending, the same
 * plate as complete during the reveal, then the gallery, or a report when there are no images. The
 * status is worked out from the call and its bubble at each render, and the reveal hook decides
 * how long the plate outlasts the pending state.
 */
import { ComingPicture } from "#/pages/preview/pictures/coming-picture";
import { PictureGallery } from "#/pages/preview/pictures/picture-gallery";
import { imageActionStatus } from "../../data/conversations/messages/image-action-status";
import type { ImageActionCall } from "../../data/conversations/messages/image-call";
import { isPendingTask } from "../../data/conversations/messages/image-task";
import type { ToolCallBubble } from "../bubble";
import { ImageActionReport } from "./image-action-report";
import { ImagePlate } from "./image-plate";
import { useCompletionReveal } from "./use-completion-reveal";
import styles from "./image-card.module.css";

interface ImageActionCardProps {
  readonly bubble: ToolCallBubble;
  readonly image: ImageActionCall;
}

const testId = "connector-image-action-card";

/** A call may name thousands of images. */
const mostPrepared = 20;

/** An image that a tool makes or changes: its place while that lasts, then itself, or why there is none. */
export function ImageActionCard({ bubble, image }: ImageActionCardProps) {
  const { actionId, taskId, images } = image;
  const status = imageActionStatus(image, bubble);
  const isPending = isPendingTask(status);
  const isRevealing = useCompletionReveal(isPending, images.length > 0);
  const card = { className: styles.card, "data-testid": testId };

  if (isPending || isRevealing) {
    // Without a taskId the key is made of the call and the action: call "c1" with action "draw"
    // gives "connector-image:c1:draw".
    const plate = (
      <ImagePlate
        progressKey={`connector-image:${taskId ?? `${bubble.call.id}:${actionId}`}`}
        isComplete={isRevealing}
      />
    );
    // The reveal still counts as "running" in the markup, though the task is no longer pending.
    return (
      <div {...card} data-task-status="running">
        <PictureGallery pictures={[]} places={[{ key: "plate", content: plate }]} />
        {/* Loaded while the bar fills up. */}
        {images.slice(0, mostPrepared).map(({ url }) => (
          <ComingPicture key={url} url={url} />
        ))}
      </div>
    );
  }
  // Images go before the status: whatever it says once nothing is pending, they are shown rather
  // than the report.
  if (images.length > 0) {
    const layout = images.length > 1 ? "multi" : "single";
    return (
      <div {...card} data-task-status={status} data-result-kind="image" data-result-image-layout={layout}>
        <PictureGallery pictures={images} testId="connector-result-image" />
      </div>
    );
  }
  return <ImageActionReport bubble={bubble} image={image} status={status} testId={testId} />;
}
