/*
 * Builds the previews of films and sounds with one factory, which differs only in the kind and the
 * player it is given. What it returns turns data into a view and a download, or into nothing when
 * the data isn't a string.
 */
import type { ComponentType } from "react";
import { lazyView } from "#/pages/kit/lazy-module";
import { LoadOnClick } from "../load-on-click";
import type { PreviewKind } from "../preview-kind";
import { previewSource } from "../preview-source";
import styles from "./media-preview.module.css";

// Players come when there is something to play. Their places are there before them.

export const Sound = lazyView(
  async () => (await import("./audio-player")).AudioPlayer,
  <div className={styles.sound} />,
);
const VideoPlayer = lazyView(async () => (await import("./video-player")).VideoPlayer);

function Film({ address }: { readonly address: string }) {
  return (
    <div className={styles.film}>
      <VideoPlayer address={address} />
    </div>
  );
}

/**
 * The factory may stand further down, as function declarations are hoisted. Sound is a const that
 * is read right here, so it has to stand above.
 */
export const videoPreview = mediaPreview("video", Film);
export const audioPreview = mediaPreview("audio", Sound);

function mediaPreview(
  kind: "video" | "audio",
  Player: ComponentType<{ readonly address: string }>,
): PreviewKind {
  return (data, place) => {
    if (typeof data !== "string") return undefined;
    // View and download share this one address, so that what is saved is what is played.
    const address = previewSource(data, kind, place);
    const view = (
      <LoadOnClick address={address} isPicture={false} isFromText={false}>
        <Player address={address} />
      </LoadOnClick>
    );
    return { view, download: ["media", address] };
  };
}
