/*
 * Plays a film with the browser's own controls, less their entries for download, speed and
 * picture-in-picture. Each start goes to playAlone, while finding the source is left to
 * MediaElement, which gets the address.
 */
import { playAlone } from "#/pages/kit/play-alone";
import { MediaElement } from "./media-element";
import styles from "./video-player.module.css";

interface VideoPlayerProps {
  readonly address: string;
  readonly autoPlay?: boolean;
}

/** A film with what one needs to watch it. */
export function VideoPlayer({ address, autoPlay = false }: VideoPlayerProps) {
  return (
    <MediaElement
      kind="video"
      address={address}
      autoPlay={autoPlay}
      controls
      controlsList="nodownload noplaybackrate"
      disablePictureInPicture
      preload="metadata"
      className={styles.player}
      onPlay={playAlone}
    />
  );
}
