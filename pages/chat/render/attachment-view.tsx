import { useEffect, useState } from "react";
import { fileNameAt } from "#/base/url-path";
import { isWebAddress } from "#/base/web-address";
import type { AttachmentRef } from "#/contracts/chat-data/part";
import { hostServices } from "#/pages/client/host-services";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { isOwnAddress } from "#/pages/client/own-address";
import { IconButton } from "#/pages/kit/icon-button";
import { toast } from "#/pages/kit/toast";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { FileCard } from "#/pages/preview/files/file-card";
import { SaveFileButton } from "#/pages/preview/files/save-file-button";
import { HtmlFile } from "#/pages/preview/html/html-file";
import { LoadOnClick } from "#/pages/preview/load-on-click";
import { MediaFile } from "#/pages/preview/media/media-file";
import { pictureOf } from "#/pages/preview/pictures/picture";
import { PictureGallery } from "#/pages/preview/pictures/picture-gallery";
import { isImageAttachment } from "../data/attachment-ref";
import { detectMediaKind, type MediaKind } from "./media-kind";

interface AttachmentViewProps {
  readonly attachment: AttachmentRef;
  /** Only a text names it, so nobody is asked for it unless the user wants it. */
  readonly isFromText?: boolean;
}

/** A file of the conversation: as itself where it can be looked at or heard here, and else by its name. */
export function AttachmentView({ attachment, isFromText = false }: AttachmentViewProps) {
  const { url, path = "", name, size } = attachment;
  const address = url ?? path;
  const kind = kindOf(attachment, address);
  const file = { name: name || fileNameAt(address) || "file", size, address };
  if (kind === "image") {
    const picture = <PictureGallery pictures={[pictureOf(attachment)]} editsOnClick={isFromText} />;
    return isFromText ? <LoadOnClick address={address}>{picture}</LoadOnClick> : picture;
  }
  if (!isWebAddress(address)) return <LocalFile {...file} />;
  const card = <WebFile {...file} asksForSize={!isFromText || isOwnAddress(address)} />;
  if (kind === "file") return card;
  const preview =
    kind === "html" ? <HtmlFile address={address} otherwise={card} /> : <MediaFile kind={kind} {...file} />;
  return isFromText ? (
    <LoadOnClick address={address} isPicture={false}>
      {preview}
    </LoadOnClick>
  ) : (
    preview
  );
}

function kindOf(attachment: AttachmentRef, address: string): MediaKind {
  if (isImageAttachment(attachment)) return "image";
  const [, told] = /^(video|audio)\//.exec(attachment.type ?? "") ?? [];
  return (told as "video" | "audio" | undefined) ?? detectMediaKind(address);
}

interface FileProps {
  readonly name: string;
  readonly size: number | undefined;
  readonly address: string;
}

function WebFile({ address, name, size, asksForSize }: FileProps & { readonly asksForSize: boolean }) {
  const toldSize = useToldSize(address, asksForSize && size === undefined);
  return (
    <FileCard name={name} address={address} size={size ?? toldSize} onOpen={() => openInNewTab(address)}>
      <SaveFileButton address={address} name={name} />
    </FileCard>
  );
}

/**
 * A file on the user's machine, or so the text of a model may only say: the host opens documents and media with their
 * programs, and shows whatever else it is in its folder.
 */
function LocalFile({ address, ...file }: FileProps) {
  const t = useTranslate();
  const copy = useCopy();
  const attempt = useAttempt();
  const host = hostServices?.host;
  return (
    <FileCard {...file} onOpen={host && (() => attempt(host.openPath(address)))}>
      <IconButton
        label={t("chat.file-preview.copy")}
        icon="i-hugeicons:copy-01"
        onClick={() => void copy(address)}
      />
      {host && (
        <IconButton
          label={t("chat.video-preview.show-in-folder")}
          icon="i-hugeicons:folder-01"
          onClick={() => attempt(host.showItemInFolder(address))}
        />
      )}
    </FileCard>
  );
}

/** The size that a server tells of a file, if it does. */
function useToldSize(address: string, isNeeded: boolean): number | undefined {
  const [size, setSize] = useState<number>();
  useEffect(() => {
    if (!isNeeded) return;
    const request = new AbortController();
    fetch(address, { method: "HEAD", signal: request.signal }).then(
      ({ ok, headers }) => setSize((ok && Number(headers.get("content-length"))) || undefined),
      () => {}, // the card does without it
    );
    return () => request.abort();
  }, [address, isNeeded]);
  return size;
}

/** Tells the user when something can't be done with a file. */
function useAttempt(): (work: Promise<unknown>) => void {
  const t = useTranslate();
  return (work) => {
    work.catch((error: unknown) => {
      console.warn("[files] a file can't be reached", error);
      toast.error(t("chat.file-preview.failed"));
    });
  };
}
