import { type ComponentProps, useEffect, useImperativeHandle, useRef, useState } from "react";
import { chunksOf } from "#/base/saved-media/transfer";
import { isWebAddress } from "#/base/web-address";
import { crossOriginFor, isOwnStorage } from "#/pages/client/own-address";
import { placeToAskFor } from "../wanted-addresses";
import { useTurnToLoad } from "./turn-to-load";

interface MediaElementProps extends ComponentProps<"audio"> {
  readonly kind: "video" | "audio";
  readonly address: string;
  /** The second at which it begins. */
  readonly start?: number;
  readonly disablePictureInPicture?: boolean;
}

/** The element of a film or a sound, which plays nothing until that may load. */
export function MediaElement({ kind, address, start, ref, ...others }: MediaElementProps) {
  const Element = kind as "audio"; // the types of a film's element only add to these
  const element = useRef<HTMLAudioElement>(null);
  useImperativeHandle(ref, () => element.current!);
  const { source, isUnread } = usePlayable(address);
  const mayLoad = useTurnToLoad(element, source) && !isUnread;
  const src = source && start !== undefined ? `${source.split("#", 1)[0]}#t=${start}` : source;
  return (
    <Element
      crossOrigin={crossOriginFor(address)}
      {...others}
      {...(!mayLoad && { preload: "none" })}
      ref={element}
      src={src}
    />
  );
}

interface Playable {
  readonly source: string | undefined;
  /** It may be anything, so that nothing of it loads before the user plays it. */
  readonly isUnread?: boolean;
}

/**
 * Where a film or a sound plays from. What lies in our storage loads without a click, though only a text names it. So nobody
 * plays a list there: it would tell strangers who reads the text. Nothing until that is known. Each element finds it out
 * anew, for a list can take the place of a film at any time.
 */
function usePlayable(address: string): Playable {
  const isOwn = isWebAddress(address) && isOwnStorage(address);
  const [found, setFound] = useState<Playable & { readonly address: string }>();
  useEffect(() => {
    if (!isOwn) return undefined;
    let isWanted = true;
    const tell = (playable: Playable) => isWanted && setFound({ address, ...playable });
    isList(address).then(
      (isAList) => tell({ source: isAList ? "data:," : address }),
      // Some hosts let pages play their films, but not read them. Without a network the element tells of it.
      () => tell({ source: address, isUnread: navigator.onLine }),
    );
    return () => {
      isWanted = false;
    };
  }, [address, isOwn]);
  if (isOwn) return found?.address === address ? found : { source: undefined };
  return { source: placeToAskFor(address, false) ? undefined : address };
}

/** So begins a list of addresses, whatever its name says. Browsers play what these hold, and ask any host for it. */
const listMark = "#EXTM3U";

async function isList(address: string): Promise<boolean> {
  let beginning = "";
  // The browser may have kept an earlier file, or one that no page may read. A part alone of a packed one can't be unpacked.
  for await (const bytes of chunksOf(await fetch(address, { cache: "no-cache" }))) {
    beginning += String.fromCharCode(...bytes.subarray(0, listMark.length));
    if (beginning.length >= listMark.length) break;
  }
  return beginning.startsWith(listMark);
}
