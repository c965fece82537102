import { attachmentKind } from "#/pages/client/media-kind";
import { foreignPlace } from "#/pages/client/own-address";
import { type Picture, pictureOf } from "#/pages/preview/pictures/picture";
import type { LivePart } from "../../data/conversations/messages/chat-message";
import { mostImages } from "../../data/conversations/messages/generated-images";
import { imageCallOf } from "../../data/conversations/messages/image-call";
import { isFinished } from "../../data/transport/plain-message";
import { takeMediaMarks } from "../../render/media-marks";

/**
 * The pictures that the parts of a reply hold. A text counts when it is finished, and without the pictures of foreign
 * hosts, which load only when the user wants them.
 */
export function collectEditableImages(parts: readonly LivePart[]): readonly Picture[] {
  const hasFinished = isFinished(parts);
  return parts.flatMap((part): readonly Picture[] => {
    switch (part.kind) {
      case "attachment":
        return [part.content]
          .flat()
          .filter((file) => attachmentKind(file) === "image")
          .map(pictureOf);
      case "text":
        if (!part.done && !hasFinished) return [];
        return takeMediaMarks(part.text$.peek(), false)
          .files.filter(({ kind }) => kind === "image")
          .slice(-mostImages)
          .filter(({ address }) => !foreignPlace(address))
          .map(({ address }) => pictureOf({ url: address.trim() }));
      case "tool-call":
        return imageCallOf(part)?.images ?? [];
      default:
        return [];
    }
  });
}
