import { requireSuccess } from "#/base/saved-media/transfer";

/**
 * Fetches a picture or another file past every cache: an answer that was kept for an element of the page may lack the
 * headers that let a script read it.
 */
export async function fetchMedia(url: string, signal?: AbortSignal): Promise<Response> {
  const address = new URL(url, document.baseURI);
  const { protocol, searchParams } = address;
  // The content itself, or what this page holds in memory.
  if (!/^https?:$/.test(protocol)) return requireSuccess(await fetch(url, { signal }));
  // A signature covers the whole query.
  const isSigned = [...searchParams.keys()].some((name) =>
    /(^|[-_])(sig|sign|signature|auth_key)$/i.test(name),
  );
  if (!isSigned) searchParams.set("t", String(Date.now()));
  return requireSuccess(await fetch(isSigned ? url : address, { signal, cache: "reload" }));
}
