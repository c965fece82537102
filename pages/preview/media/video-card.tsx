/*
 * Shows a frame of a film on a button and, after a click, the film itself in a dialog. The frame
 * is a muted MediaElement that starts at tellingSecond, and its metadata gives the duration in the
 * foot. When that element fails, the button is disabled and the element is taken out until
 * useOnlineRetry clears the failure, which mounts a new one. The dialog is there only while isOpen
 * is set, so each opening gets a new VideoPlayer.
 */
import { useState } from "react";
import { Dialog } from "#/pages/kit/dialog";
import { useOnlineRetry } from "#/pages/kit/use-online-retry";
import { useTranslate } from "#/pages/kit/use-translate";
import { FileButtons } from "../files/file-buttons";
import { MediaElement } from "./media-element";
import { playingTime } from "./playing-time";
import { VideoPlayer } from "./video-player";
import styles from "./video-card.module.css";

interface VideoCardProps {
  readonly address: string;
  /**
   * Titles the dialog and goes to FileButtons; the card itself doesn't show it.
   */
  readonly name: string;
}

/** Where films mostly show what they are about; a shorter one is shown at its end. */
const tellingSecond = 5;

/** A film by one of its pictures. A click plays it. */
export function VideoCard({ address, name }: VideoCardProps) {
  const t = useTranslate();
  // Zero until the first metadata has come.
  const [duration, setDuration] = useState(0);
  const [failed, setFailed] = useState<string>();
  // The address that failed is kept instead of a flag, so another address counts as not failed
  // without a reset.
  const hasFailed = failed === address;
  const [isOpen, setOpen] = useState(false);
  useOnlineRetry(hasFailed, () => setFailed(undefined));
  return (
    <>
      <button
        type="button"
        className={styles.card}
        disabled={hasFailed}
        aria-label={t(hasFailed ? "chat.file-preview.failed" : "chat.video-preview.play-video")}
        onClick={() => setOpen(true)}
      >
        {!hasFailed && (
          <MediaElement
            kind="video"
            address={address}
            start={tellingSecond}
            muted
            preload="metadata"
            tabIndex={-1}
            onLoadedMetadata={({ currentTarget }) => setDuration(currentTarget.duration)}
            onError={() => setFailed(address)}
          />
        )}
        <span className={styles.play}>
          <i className={hasFailed ? "i-hugeicons:video-off" : "i-hugeicons:play"} aria-hidden />
        </span>
        <span className={styles.foot}>
          <i className="i-hugeicons:video-01" aria-hidden />
          {hasFailed ? t("chat.file-preview.failed") : playingTime(duration)}
        </span>
      </button>
      {isOpen && (
        <Dialog
          title={name}
          width={1200}
          extra={<FileButtons address={address} name={name} saveLabel={t("chat.save-as")} />}
          onClose={() => setOpen(false)}
        >
          <VideoPlayer address={address} autoPlay />
        </Dialog>
      )}
    </>
  );
}
