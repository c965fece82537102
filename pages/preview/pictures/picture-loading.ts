import { type SyntheticEvent, useEffect, useState } from "react";
import { LruMap } from "#/base/lru-map";
import { isWebAddress, longestAddress } from "#/base/web-address";
import { crossOriginFor } from "#/pages/client/own-address";
import { harmlessPictures, isHarmful, stillPictures } from "#/pages/client/pictures/harmless-pictures";
import { hasTooManyPoints, leaveOutVast } from "#/pages/client/pictures/vast-pictures";
import { useOnlineRetry } from "#/pages/kit/use-online-retry";
import { placeToAskFor } from "../wanted-addresses";
import { endLoading } from "./end-loading";
import { otherPictureSource, pictureSource, rememberPictureSource } from "./picture-source";

interface PictureSize {
  readonly width: number;
  readonly height: number;
}

/** How it goes with a picture, for the image that shows it. */
export interface PictureLoading {
  readonly status: "loading" | "loaded" | "error";
  /** The address that the image asks for, once it is known. */
  readonly source: string | undefined;
  /** It is a drawing from outside, not a diagram of ours. Most of these reckon with white paper. */
  readonly needsPaper: boolean;
  /** The size that the picture turned out to have. */
  readonly size: PictureSize | undefined;
  /** It has failed since it takes too long to draw, and nobody may read it to make it smaller. */
  readonly isTooLarge: boolean;
  readonly onLoad: (event: SyntheticEvent<HTMLImageElement>) => void;
  readonly onError: () => void;
  /** Puts a still picture in its place. */
  readonly onHold: (() => void) | undefined;
}

interface LoadingState extends Pick<PictureLoading, "status"> {
  readonly url: string;
  readonly source: string;
  readonly size?: PictureSize;
  /** It is read before it is shown: where the program refuses it, it may be a drawing without such a name. */
  readonly isRead?: boolean;
  /** It moves, and too much else on the page does, too. */
  readonly isHeld?: boolean;
}

/** Sizes by address: a picture that comes into sight again finds its place as it left it. */
const seenSizes = new LruMap<string, PictureSize>(1000);
/** Others are as long as the pictures that they hold. */
const longestRemembered = 2000;

/** So long a picture that has failed rests before each further try. */
const restsMs = [3000, 15_000, 60_000];

/** One that has been read before, such as a large photograph, needn't be looked at again. */
const mustBeRead = (source: string) => isHarmful(source) || harmlessPictures.peek(source) !== undefined;

/** Follows the image of an address. One that has failed tries again a few times, and when there is a network. */
export function usePictureLoading(url: string): PictureLoading {
  // The state belongs to one address: a new one loads anew.
  const [last, setLast] = useState<LoadingState>();
  const isEndless = url.length > longestAddress && !/^data:/i.test(url);
  const first: LoadingState =
    isEndless || placeToAskFor(url, false)
      ? { url, status: "error", source: "", isRead: false }
      : { url, status: "loading", source: pictureSource(url) };
  const state = last?.url === url ? last : first;
  const { status, source, size, isHeld = false, isRead = mustBeRead(first.source) } = state;
  const hasFailed = status === "error";
  const shownSize = size ?? seenSizes.get(url);
  const isTooLarge = hasFailed && shownSize !== undefined && hasTooManyPoints(shownSize);
  const isWorthTrying = hasFailed && !isTooLarge;
  const [tries, setTries] = useState(0);
  useOnlineRetry(isWorthTrying, () => setLast(undefined));
  useEffect(() => {
    const restMs = restsMs[tries];
    if (!isWorthTrying || restMs === undefined || !isWebAddress(source)) return undefined;
    // Out of sight, so that nothing flickers in vain.
    const image = new Image();
    image.crossOrigin = crossOriginFor(source) ?? null;
    image.onload = () => setLast(undefined);
    image.onerror = () => setTries(tries + 1);
    const timer = setTimeout(() => (image.src = source), restMs);
    const end = endLoading(image);
    return () => {
      clearTimeout(timer);
      image.onload = image.onerror = null;
      end();
    };
  }, [isWorthTrying, tries, source]);
  const pictures = isHeld ? stillPictures : harmlessPictures;
  const drawn = isRead ? pictures.peek(source) : source;
  const isUndrawn = drawn === undefined && !hasFailed;
  useEffect(() => {
    if (!isUndrawn) return undefined;
    let isWanted = true;
    const tell = (next: PictureLoading["status"]) =>
      isWanted && setLast({ url, source, status: next, isRead: true, isHeld });
    pictures.get(source).then(
      () => tell("loading"),
      () => tell("error"),
    );
    return () => {
      isWanted = false;
    };
  }, [isUndrawn, url, source, pictures, isHeld]);
  const readFirst = (next: Pick<LoadingState, "isHeld"> = {}) =>
    setLast((now) => (now?.url === url ? { ...now, status: "loading", isRead: true, ...next } : now));
  return {
    status,
    source: drawn || undefined,
    needsPaper: drawn !== source && drawn?.startsWith("data:image/svg") === true,
    size: shownSize,
    isTooLarge,
    onLoad({ currentTarget }) {
      const { naturalWidth: width, naturalHeight: height } = currentTarget;
      const seen = width && height ? { width, height } : undefined; // a drawing may have none
      if (seen && url.length <= longestRemembered) seenSizes.set(url, seen);
      rememberPictureSource(url, source);
      setLast({ url, source, status: "loaded", isRead, isHeld, ...(seen && { size: seen }) });
      if (!isRead && leaveOutVast(currentTarget)) readFirst();
    },
    onHold: isHeld ? undefined : () => readFirst({ isHeld: true }),
    onError() {
      const other = source === url ? otherPictureSource(url) : undefined;
      if (other) setLast({ url, source: other, status: "loading" });
      else if (isRead || !isWebAddress(source)) setLast({ url, source, status: "error", isRead });
      else setLast({ url, source, status: "loading", isRead: true });
    },
  };
}
