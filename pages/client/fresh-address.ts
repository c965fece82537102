import { isWebAddress } from "#/base/web-address";

/**
 * An address under which no cache has kept an older file. One that carries a signature stays as it is, since that covers
 * the whole query, and so does one that isn't of the web.
 */
export function freshAddress(address: string, time: number): string {
  if (!isWebAddress(address)) return address;
  const url = new URL(address);
  const isSigned = [...url.searchParams.keys()].some((name) =>
    /(^|[-_])(sig|sign|signature|auth_key)$/i.test(name),
  );
  if (isSigned) return address;
  url.searchParams.set("t", String(time));
  return url.href;
}
