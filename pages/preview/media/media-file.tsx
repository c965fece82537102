import { lazyModule } from "#/pages/kit/lazy-module";
import styles from "./media-file.module.css";
import { MediaLine } from "./media-line";
import { Sound } from "./media-preview";

const useVideoCard = lazyModule(() => import("./video-card"));

interface MediaFileProps {
  readonly kind: "video" | "audio";
  readonly address: string;
  readonly name: string;
}

/** A film or a sound that was sent as a file. */
export function MediaFile({ kind, address, name }: MediaFileProps) {
  const module = useVideoCard(kind === "video");
  return (
    <div className={styles.file}>
      {kind === "audio" ? (
        <Sound address={address} />
      ) : module ? (
        <module.VideoCard address={address} name={name} />
      ) : (
        <div className={styles.place} />
      )}
      <MediaLine address={address} name={name} />
    </div>
  );
}
