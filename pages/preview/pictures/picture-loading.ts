import { type SyntheticEvent, useState } from "react";
import { LruMap } from "#/base/lru-map";
import { useOnlineRetry } from "#/pages/kit/use-online-retry";

interface PictureSize {
  readonly width: number;
  readonly height: number;
}

/** How it goes with a picture, for the image that shows it. */
export interface PictureLoading {
  readonly status: "loading" | "loaded" | "error";
  /** The size that the picture turned out to have. */
  readonly size: PictureSize | undefined;
  readonly onLoad: (event: SyntheticEvent<HTMLImageElement>) => void;
  readonly onError: () => void;
}

/** Sizes by address: a picture that comes into sight again finds its place as it left it. */
const seenSizes = new LruMap<string, PictureSize>(1000);

/** Follows the image of an address. One that has failed tries again when there is a network. */
export function usePictureLoading(url: string): PictureLoading {
  // The state belongs to one address: a new one loads anew.
  const [last, setLast] = useState<Pick<PictureLoading, "status"> & { url: string; size?: PictureSize }>();
  const { status, size } = last?.url === url ? last : { status: "loading" as const };
  useOnlineRetry(status === "error", () => setLast(undefined));
  return {
    status,
    size: size ?? seenSizes.get(url),
    onLoad({ currentTarget: { naturalWidth: width, naturalHeight: height } }) {
      const seen = width && height ? { width, height } : undefined; // a drawing may have none
      // Other addresses are as long as their pictures.
      if (seen && !url.startsWith("data:")) seenSizes.set(url, seen);
      setLast({ url, status: "loaded", ...(seen && { size: seen }) });
    },
    onError: () => setLast({ url, status: "error" }),
  };
}
