import { lazyModule } from "#/pages/kit/lazy-module";
import type { PreviewKind } from "../preview-kind";
import { previewSource } from "../preview-source";
import styles from "./media-preview.module.css";

// Players come when there is something to play. Their places are there before them.

const useVideoPlayer = lazyModule(() => import("./video-player"));
const useAudioPlayer = lazyModule(() => import("./audio-player"));

interface PlayerProps {
  readonly address: string;
}

export function Sound({ address }: PlayerProps) {
  const module = useAudioPlayer();
  return module ? <module.AudioPlayer address={address} /> : <div className={styles.sound} />;
}

function Film({ address }: PlayerProps) {
  const module = useVideoPlayer();
  return <div className={styles.film}>{module && <module.VideoPlayer address={address} />}</div>;
}

export const videoPreview = mediaPreview("video", Film);
export const audioPreview = mediaPreview("audio", Sound);

function mediaPreview(kind: "video" | "audio", Player: typeof Film): PreviewKind {
  return (data, place) => {
    if (typeof data !== "string") return undefined;
    const address = previewSource(data, kind, place);
    return { view: <Player address={address} />, download: ["media", address] };
  };
}
