import { CachedLoader } from "#/base/cached-loader";
import { isWebAddress } from "#/base/web-address";
import { crossOriginFor, isOwnStorage } from "#/pages/client/own-address";
import { useLoaded } from "#/pages/kit/use-loaded";
import { placeToAskFor } from "../wanted-addresses";

/** So begins a list of addresses, whatever its name says. Browsers play what these hold, and ask any host for it. */
const listMark = "#EXTM3U";

/** By address. */
const lists = new CachedLoader(isList, { capacity: 200 });

const isOwn = (address: string) => isWebAddress(address) && isOwnStorage(address);

async function isList(address: string): Promise<boolean> {
  if (!isOwn(address)) return false;
  const request = new AbortController();
  const headers = { Range: `bytes=0-${listMark.length - 1}` };
  const { body } = await fetch(address, { headers, signal: request.signal });
  const { value } = (await body?.getReader().read()) ?? {};
  request.abort(); // some servers send all of it
  return new TextDecoder().decode(value?.subarray(0, listMark.length)) === listMark;
}

interface Playable {
  readonly src: string | undefined;
  readonly crossOrigin: "anonymous" | undefined;
}

/**
 * Where the element of a film or a sound plays from, and how it asks there. What lies in our storage loads without a click,
 * though only a text names it. So nobody plays a list there: it would tell strangers who reads the text. Nothing until that
 * is known.
 */
export function usePlayable(address: string): Playable {
  const { value: isAList, error } = useLoaded(lists, address);
  const isKnown = isAList !== undefined || error !== undefined || !isOwn(address);
  const mayAsk = isKnown && !placeToAskFor(address, false);
  const src = isAList ? "data:," : mayAsk ? address : undefined;
  return { src, crossOrigin: crossOriginFor(address) };
}
