import type { DragEvent } from "react";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { isOwnDrag, signDrag } from "#/pages/client/own-drag";
import type { AttachmentRef } from "#/pages/client/records/part";
import { readAttachmentRefs } from "../../data/attachment-ref";

/** An image of the conversation carries this while it is dragged, so that the sender can take it up. */
const dataType = "application/x-zavik-chat-image-reference";

export function setImageReferenceDrag(drag: DataTransfer, attachments: readonly AttachmentRef[]): void {
  drag.effectAllowed = "copy";
  drag.setData(dataType, JSON.stringify({ attachments }));
  signDrag(drag);
}

export function hasImageReferenceDrag(drag: DataTransfer): boolean {
  return drag.types.includes(dataType);
}

/** Lets such an image be dropped. Answers whether there is one. */
export function acceptImageReference(event: DragEvent): boolean {
  const isImage = hasImageReferenceDrag(event.dataTransfer);
  if (isImage) {
    event.preventDefault();
    event.dataTransfer.dropEffect = "copy";
  }
  return isImage;
}

/** The dropped images, to be shown within the text. */
export function readImageReferenceDrop(drag: DataTransfer): readonly AttachmentRef[] {
  if (!isOwnDrag(drag)) return [];
  const data = tryParseJson(drag.getData(dataType));
  const attachments = readAttachmentRefs(isRecord(data) ? data["attachments"] : undefined);
  return attachments.map((attachment) => ({ ...attachment, display: "inline" }));
}
