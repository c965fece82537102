import { crossOriginFor } from "#/pages/client/own-address";
import { playAlone } from "./play-alone";
import styles from "./video-player.module.css";

interface VideoPlayerProps {
  readonly address: string;
  readonly autoPlay?: boolean;
}

/** A film with what one needs to watch it. */
export function VideoPlayer({ address, autoPlay = false }: VideoPlayerProps) {
  return (
    <video
      src={address}
      crossOrigin={crossOriginFor(address)}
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
