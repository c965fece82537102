import { useState } from "react";
import { LruMap } from "#/base/lru-map";

interface PictureSize {
  readonly width: number;
  readonly height: number;
}

/** Sizes by address: a picture that comes into sight again finds its place as it left it. */
const seenSizes = new LruMap<string, PictureSize>(1000);

/** The size that a picture turned out to have, and what takes it from the loaded image. */
export function useSeenSize(
  url: string,
): readonly [PictureSize | undefined, (image: HTMLImageElement) => void] {
  const [seen, setSeen] = useState<PictureSize & { readonly url: string }>();
  const see = ({ naturalWidth: width, naturalHeight: height }: HTMLImageElement) => {
    if (!width || !height) return; // a drawing may have none
    if (!url.startsWith("data:")) seenSizes.set(url, { width, height }); // others are as long as their pictures
    setSeen({ url, width, height });
  };
  return [seen?.url === url ? seen : seenSizes.get(url), see];
}
