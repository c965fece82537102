/*
 * Chooses the view for one bubble by its kind and draws it inside a fault boundary. Kinds that
 * stand for a tool call share a named wrapper and go on to a second switch, which for images also
 * reads the facts of the call. Groups hand their children back to `MessageBubble`, so nesting goes
 * as deep as the data does, and each child has a boundary of its own.
 */
import { memo, type ReactNode } from "react";
import { FaultBoundary } from "#/pages/kit/fault-boundary";
import { InSteps } from "#/pages/kit/in-steps";
import { AttachmentView } from "#/pages/preview/files/attachment-view";
import { pictureOf } from "#/pages/preview/pictures/picture";
import { PictureGallery } from "#/pages/preview/pictures/picture-gallery";
import type { Bubble, ToolCallBubble } from "./bubble";
import { CloudTaskCard } from "./cloud-task-card";
import { DeepResearchCard } from "./deep-research-card";
import { ErrorCard } from "./error-card";
import { FigureCard } from "./figure-card";
import { GroupCard } from "./group-card";
import { HeavyPiece } from "./heavy-piece";
import { ImageActionCard } from "./images/image-action-card";
import { ImageBatchCard } from "./images/image-batch-card";
import { LoadingMark } from "./loading-mark";
import { PackageCard } from "./package-card";
import { Previews } from "./previews";
import { AnswersCard } from "./questions/answers-card";
import { ReplyText } from "./reply-text";
import { StoppedNotice } from "./stopped-notice";
import { ThinkingCard } from "./thinking-card";
import { factsOf } from "./tool-calls/tool-call-facts";
import { ToolCallRow } from "./tool-calls/tool-call-row";
import { UserText } from "./user-text";
import styles from "./message-bubble.module.css";

interface MessageBubbleProps {
  /**
   * `memo` compares this by identity, so a piece that changes needs a new object to be drawn
   * again. Text that grows is not bound to that: `partBubbles` passes it on as the cell `text$`.
   */
  readonly bubble: Bubble;
}

/** Draws one piece of a message. What fails to be drawn takes nothing else away. */
export const MessageBubble = memo(function MessageBubble({ bubble }: MessageBubbleProps) {
  // A change of kind changes the key, so React mounts the boundary and its view afresh and keeps
  // no state of the former kind. While the kind stays, the state stays too.
  return (
    <FaultBoundary key={bubble.kind} otherwise={null}>
      <BubbleView bubble={bubble} />
    </FaultBoundary>
  );
});

/**
 * There is no default: a kind without a case would give undefined, which React draws as nothing.
 */
function BubbleView({ bubble }: MessageBubbleProps): ReactNode {
  switch (bubble.kind) {
    case "text":
      return <ReplyText bubble={bubble} />;
    case "user-text":
      return <UserText bubble={bubble} />;
    case "thinking":
      return <ThinkingCard bubble={bubble} />;
    case "attachment":
      return (
        <HeavyPiece lines={3}>
          <AttachmentView attachment={bubble.attachment} />
        </HeavyPiece>
      );
    case "attached-images":
      return (
        <HeavyPiece weight={2} lines={5}>
          <PictureGallery pictures={bubble.images.map(pictureOf)} isStrip />
        </HeavyPiece>
      );
    case "answers":
      return <AnswersCard bubble={bubble} />;
    // These five carry a `call`, whose tool name and id are put on the wrapper, so that the
    // element can be found by them whichever card stands inside.
    case "tool-call":
    case "image-action":
    case "image-batch":
    case "figure":
    case "cloud-task":
      return (
        <div
          className={styles.named}
          data-tool-name={bubble.call.toolName}
          data-tool-call-id={bubble.call.id}
        >
          <ToolCallView bubble={bubble} />
        </div>
      );
    case "package":
      return <PackageCard bubble={bubble} />;
    // These images go to the gallery as they are, while those of "attached-images" pass through
    // `pictureOf` first.
    case "image-gallery":
      return (
        <div className={styles.named} data-testid="connector-image-result-group">
          <PictureGallery pictures={bubble.images} testId="connector-result-image" />
        </div>
      );
    case "preview":
      return <Previews bubble={bubble} />;
    case "planning":
    case "sub-task":
    case "todo":
      // Without children the card gets `false`, which React leaves out, instead of an empty list.
      // Children are drawn by `MessageBubble` and not by `BubbleView`, so that one that fails
      // leaves its siblings standing.
      return (
        <GroupCard bubble={bubble}>
          {bubble.children.length > 0 && (
            <InSteps
              items={bubble.children}
              lines={3}
              stepClass={styles.step}
              draw={(child) => <MessageBubble key={child.key} bubble={child} />}
            />
          )}
        </GroupCard>
      );
    case "deep-research":
      return <DeepResearchCard bubble={bubble} />;
    case "stopped":
      return <StoppedNotice bubble={bubble} />;
    case "error":
      return <ErrorCard errorText={bubble.errorText} />;
    // `MessageRow` filters loading bubbles out of its own list and draws the mark itself, so from
    // there this case is reached only by one among the children of a group.
    case "loading":
      return <LoadingMark />;
  }
}

function ToolCallView({ bubble }: { readonly bubble: ToolCallBubble }): ReactNode {
  switch (bubble.kind) {
    case "tool-call":
      return <ToolCallRow bubble={bubble} />;
    case "image-action":
    case "image-batch": {
      // The facts of the call choose the card, not the kind of the bubble: an "image-batch" whose
      // facts say "action" gets the action card. With no image facts the last line gives `false`,
      // and the wrapper stays empty.
      const { image } = factsOf(bubble.call);
      if (image?.kind === "action") return <ImageActionCard bubble={bubble} image={image} />;
      return image?.kind === "batch" && <ImageBatchCard bubble={bubble} batch={image} />;
    }
    case "cloud-task":
      return (
        <HeavyPiece lines={3}>
          <CloudTaskCard bubble={bubble} />
        </HeavyPiece>
      );
    case "figure":
      return <FigureCard bubble={bubble} />;
  }
}
