/*
 * Stacks a player over the line that names the file and tells what is known of it, both for the
 * same address.
 */
import { lazyView } from "#/pages/kit/lazy-module";
import { MediaLine } from "./media-line";
import { Sound } from "./media-preview";
import styles from "./media-file.module.css";

/**
 * The import stands within a function, so loading this module doesn't yet load the card.
 */
const VideoCard = lazyView(
  async () => (await import("./video-card")).VideoCard,
  <div className={styles.place} />,
);

interface MediaFileProps {
  readonly kind: "video" | "audio";
  readonly address: string;
  readonly name: string;
}

/** A film or a sound that was sent as a file. */
export function MediaFile({ kind, address, name }: MediaFileProps) {
  return (
    <div className={styles.file}>
      {kind === "audio" ? <Sound address={address} /> : <VideoCard address={address} name={name} />}
      <MediaLine address={address} name={name} />
    </div>
  );
}
