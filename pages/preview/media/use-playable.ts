import { CachedLoader } from "#/base/cached-loader";
import { isWebAddress } from "#/base/web-address";
import { isOwnStorage } from "#/pages/client/own-address";
import { useLoaded } from "#/pages/kit/use-loaded";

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

/**
 * Where a film or a sound plays from. What lies in our storage loads without a click, though only a text names it. So nobody
 * plays a list there: it would tell strangers who reads the text. Nothing until that is known.
 */
export function usePlayable(address: string): string | undefined {
  const { value, error } = useLoaded(lists, address);
  if (value) return "data:,";
  return value === false || error || !isOwn(address) ? address : undefined;
}
