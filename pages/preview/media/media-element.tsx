import { type ComponentProps, useEffect, useState } from "react";
import { chunksOf } from "#/base/saved-media/transfer";
import { isWebAddress } from "#/base/web-address";
import { crossOriginFor, isOwnStorage } from "#/pages/client/own-address";
import { placeToAskFor } from "../wanted-addresses";

interface MediaElementProps extends ComponentProps<"audio"> {
  readonly kind: "video" | "audio";
  readonly address: string;
  /** The second at which it begins. */
  readonly start?: number;
  readonly disablePictureInPicture?: boolean;
}

/** The element of a film or a sound, which plays nothing until that may load. */
export function MediaElement({ kind, address, start, ...others }: MediaElementProps) {
  const Element = kind as "audio"; // the types of a film's element only add to these
  const source = usePlayable(address);
  const src = source && start !== undefined ? `${source.split("#", 1)[0]}#t=${start}` : source;
  return <Element crossOrigin={crossOriginFor(address)} {...others} src={src} />;
}

/**
 * Where a film or a sound plays from. What lies in our storage loads without a click, though only a text names it. So nobody
 * plays a list there: it would tell strangers who reads the text. Nothing until that is known. Each element finds it out
 * anew, for a list can take the place of a film at any time.
 */
function usePlayable(address: string): string | undefined {
  const isOwn = isWebAddress(address) && isOwnStorage(address);
  const [found, setFound] = useState<{ readonly address: string; readonly src: string }>();
  useEffect(() => {
    if (!isOwn) return undefined;
    let isWanted = true;
    const tell = (isAList: boolean) => isWanted && setFound({ address, src: isAList ? "data:," : address });
    // What can't be read may be there to be played alone.
    isList(address).then(tell, () => tell(false));
    return () => {
      isWanted = false;
    };
  }, [address, isOwn]);
  if (isOwn) return found?.address === address ? found.src : undefined;
  return placeToAskFor(address, false) ? undefined : address;
}

/** So begins a list of addresses, whatever its name says. Browsers play what these hold, and ask any host for it. */
const listMark = "#EXTM3U";

async function isList(address: string): Promise<boolean> {
  const headers = { Range: `bytes=0-${listMark.length - 1}` };
  let beginning = "";
  // The browser may have kept an earlier file, or one that no page may read. Some servers send all of it.
  for await (const bytes of chunksOf(await fetch(address, { headers, cache: "no-cache" }))) {
    beginning += String.fromCharCode(...bytes.subarray(0, listMark.length));
    if (beginning.length >= listMark.length) break;
  }
  return beginning.startsWith(listMark);
}
