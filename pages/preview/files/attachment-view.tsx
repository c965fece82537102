import { fileNameAt } from "#/base/url-path";
import { isWebAddress } from "#/base/web-address";
import { attachmentKind } from "#/pages/client/media-kind";
import { isOwnStorage } from "#/pages/client/own-address";
import type { AttachmentRef } from "#/pages/client/records/part";
import { HtmlFile } from "../html/html-file";
import { LoadOnClick } from "../load-on-click";
import { MediaFile } from "../media/media-file";
import { pictureOf } from "../pictures/picture";
import { PictureGallery } from "../pictures/picture-gallery";
import { FileMenu } from "./file-menu";
import { FileView } from "./file-view";

interface AttachmentViewProps {
  readonly attachment: AttachmentRef;
  /** Only a text names it, so nobody is asked for it unless the user wants it. */
  readonly isFromText?: boolean;
}

/** Where a file lies on the user's machine, from which no page can show it. */
export const diskPath = /^([a-z]:)?[\\/](?![\\/])/i;

/** A file of the conversation: as itself where it can be looked at or heard here, and else by its name. */
export function AttachmentView({ attachment, isFromText = false }: AttachmentViewProps) {
  const { url, path = "", name, size } = attachment;
  const address = url ?? path;
  const kind = diskPath.test(address) ? "file" : attachmentKind(attachment);
  const file = { name: name || fileNameAt(address) || "file", size, address };
  if (kind === "image") {
    const picture = <PictureGallery pictures={[pictureOf(attachment)]} editsOnClick={isFromText} />;
    return isFromText ? <LoadOnClick address={address}>{picture}</LoadOnClick> : picture;
  }
  const card = (
    <FileMenu {...file}>
      <FileView {...file} asksForSize={!isFromText || isOwnStorage(address)} />
    </FileMenu>
  );
  if (!isWebAddress(address)) return card;
  if (kind === "file") {
    // To save it asks for it, and a device in the user's own network does what it is asked.
    return (
      <LoadOnClick address={address} isPicture={false} isFromText={false}>
        {card}
      </LoadOnClick>
    );
  }
  const preview =
    kind === "html" ? (
      <HtmlFile address={address} name={file.name} otherwise={card} />
    ) : (
      <FileMenu {...file}>
        <MediaFile kind={kind} {...file} />
      </FileMenu>
    );
  return (
    <LoadOnClick address={address} isPicture={false} isFromText={isFromText}>
      {preview}
    </LoadOnClick>
  );
}
