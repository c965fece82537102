/*
 * Joins the shared picture gallery to the chat: quoting goes through the message context, dragging
 * writes the attachment into the drag data, and pictureOf turns an attachment into what the
 * gallery draws.
 */
import { useMemo } from "react";
import type { AttachmentRef } from "#/contracts/chat-data/part";
import type { Picture } from "#/pages/preview/pictures/picture";
import { PictureGallery } from "#/pages/preview/pictures/picture-gallery";
import { setImageReferenceDrag } from "../data/image-reference-drag";
import { useMessageContext } from "./message-context";

interface ChatPicturesProps {
  readonly pictures: readonly Picture[];
  readonly isStrip?: boolean;
  readonly awaited?: number;
  readonly testId?: string;
}

/** Pictures of a conversation, which can be taken over into the next message. */
export function ChatPictures(props: ChatPicturesProps) {
  const { quoteImage } = useMessageContext();
  // Stays the same object until quoteImage changes, so a new render alone gives the gallery no new
  // quoting.
  const quoting = useMemo(
    () => ({
      quote: quoteImage,
      drag: (data: DataTransfer, image: AttachmentRef) => setImageReferenceDrag(data, [image]),
    }),
    [quoteImage],
  );
  return <PictureGallery {...props} quoting={quoting} />;
}

export function pictureOf(attachment: AttachmentRef): Picture {
  const { url, path = "", name } = attachment;
  // The path stands in only for an absent url; with neither, the url is an empty string.
  return { url: url ?? path, alt: name, attachment };
}
