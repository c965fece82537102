/** As many letters as there is room for in a narrow window, too. */
const longest = 32;

/** The host of an address, as one sees it: whose it is stands at its end, and of a long one only the beginning would be seen. */
export function shownHost(address: string | URL): string {
  const { host } = new URL(address);
  return host.length > longest ? `…${host.slice(-longest)}` : host;
}
