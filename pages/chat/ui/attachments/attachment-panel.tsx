/*
 * Shows the files that will go with a message, and the ways to add more. Uploads and cloud
 * references become the same kind of card, but an upload's card follows its state, while a
 * reference's has no progress to show. The panel holds no list itself: choices and removals are
 * reported to the parent. Pictures of local images are drawn small on a canvas from the file,
 * whereas references use their address.
 */
import { type ReactNode, useEffect, useRef } from "react";
import { isImageAttachment } from "#/pages/client/media-kind";
import type { AttachmentRef } from "#/pages/client/records/part";
import type { Upload } from "#/pages/client/uploads/upload-queue";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { attachmentAddress, attachmentDisplayName, attachmentIdentity } from "../../data/attachment-ref";
import { Cover } from "../cards/cover";
import { AttachmentCard } from "./attachment-card";
import { fileNameOf } from "./upload-attachment";
import styles from "./attachment-panel.module.css";

/** Twice the height that it is shown at, for fine screens. */
const thumbnailHeight = 72;

interface AttachmentPanelProps {
  readonly uploads: readonly Upload[];
  /** Files that are in the cloud already. */
  readonly references: readonly AttachmentRef[];
  readonly onChooseFiles: () => void;
  readonly onChooseCloudFiles: () => void;
  /** Absent in the web build. */
  readonly onMountDisk: (() => void) | undefined;
  /** Takes an upload's id, or what a reference is known by. */
  readonly onRemove: (id: string) => void;
  readonly children?: ReactNode;
}

/** What goes with the message. */
export function AttachmentPanel(props: AttachmentPanelProps) {
  const { uploads, references, onChooseFiles, onChooseCloudFiles, onMountDisk, onRemove, children } = props;
  const t = useTranslate();
  // Decides the layout: with nothing attached the ways to add files stand alone with a
  // description, otherwise they follow the cards as the last items of the list.
  const isEmpty = uploads.length === 0 && references.length === 0;
  const choose = (
    <button type="button" className={styles.choose} onClick={onChooseFiles}>
      <i className="i-hugeicons:upload-01" aria-hidden />
      <strong>{t("chat.sender.upload-files")}</strong>
      {isEmpty && <span>{t("chat.sender.upload-description")}</span>}
    </button>
  );
  const chooseInCloud = (
    <button type="button" className={styles.choose} onClick={onChooseCloudFiles}>
      <i className="i-hugeicons:folder-cloud" aria-hidden />
      <strong>{t("storage.nav-cloud-title")}</strong>
    </button>
  );
  // Undefined when there is no handler, so neither layout shows the button, and the list adds no
  // empty item for it.
  const mountDisk = onMountDisk && (
    <button type="button" className={styles.choose} onClick={onMountDisk}>
      <i className="i-hugeicons:hard-drive" aria-hidden />
      <strong>{t("storage.mount-disk")}</strong>
    </button>
  );
  return (
    <section className={styles.panel} aria-label={t("chat.sender.upload-file")}>
      {children}
      {isEmpty ? (
        <div className={styles.places}>
          {choose}
          {chooseInCloud}
          {mountDisk}
        </div>
      ) : (
        <ul className={styles.cards}>
          <InSteps
            items={uploads}
            lines={0}
            draw={(upload) => (
              <UploadCard key={upload.id} upload={upload} onRemove={() => onRemove(upload.id)} />
            )}
          />
          <InSteps
            items={references}
            lines={0}
            draw={(reference) => {
              // Serves both as the card's key and as what onRemove is given, so the parent has to
              // look references up by this same identity.
              const identity = attachmentIdentity(reference)!;
              return (
                <AttachmentCard
                  key={identity}
                  name={attachmentDisplayName(reference)}
                  picture={
                    isImageAttachment(reference) && <Cover url={attachmentAddress(reference)}>{null}</Cover>
                  }
                  onRemove={() => onRemove(identity)}
                />
              );
            }}
          />
          <li>{choose}</li>
          <li>{chooseInCloud}</li>
          {mountDisk && <li>{mountDisk}</li>}
        </ul>
      )}
    </section>
  );
}

/**
 * Translates the state of an upload into the card's progress, note or failure mark. The switch has
 * no default, so a new kind of state needs a case of its own here.
 */
function UploadCard({ upload, onRemove }: { readonly upload: Upload; readonly onRemove: () => void }) {
  const t = useTranslate();
  const { file, state } = upload;
  // Goes by the file's type, which is empty if the browser doesn't know it; such a file shows just
  // the general icon.
  const picture = file.type.startsWith("image/") && <LocalImage file={file} />;
  const card = { name: fileNameOf(file), picture, onRemove };
  switch (state.kind) {
    case "waiting":
      // Zero rather than undefined, because the card leaves the progress bar out for undefined. A
      // waiting file thus shows an empty bar.
      return <AttachmentCard {...card} percent={0} />;
    case "compressing":
      return <AttachmentCard {...card} note={t("chat.sender.upload-compressing-image")} />;
    case "uploading":
      return <AttachmentCard {...card} percent={state.percent} />;
    case "done":
      return <AttachmentCard {...card} />;
    case "failed":
      return <AttachmentCard {...card} hasFailed note={t("chat.sender.upload-failed-short")} />;
  }
}

/** A large photograph as it is would hold up typing. */
function LocalImage({ file }: { readonly file: File }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  // Runs again when another file is given, and draws on the same canvas.
  useEffect(() => {
    const element = canvas.current!;
    const draw = (image: ImageBitmap) => {
      // The size has to be set before drawing, since setting a canvas's width or height clears it.
      element.width = image.width;
      element.height = image.height;
      element.getContext("2d")?.drawImage(image, 0, 0);
      // Hidden until there is something to see, so the file icon stands in during decoding.
      element.hidden = false;
      // Frees the decoded pixels now instead of leaving them to garbage collection, which matters
      // with many pictures.
      image.close();
    };
    // With only a height given, the browser keeps the proportions: a picture of 4000 by 3000
    // becomes 96 by 72. If decoding fails, the canvas stays hidden and the icon remains.
    createImageBitmap(file, { resizeHeight: thumbnailHeight }).then(draw, () => {}); // a kind that we can't draw
  }, [file]);
  return <canvas ref={canvas} hidden />;
}
