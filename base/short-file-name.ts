import { decodeUrlText } from "./url-path";

const longest = 40;

/** The name of the file at an address, shortened in the middle so that the extension stays. */
export function shortFileName(address: string): string {
  // A query may hold slashes of its own.
  const path = address.split("?")[0]!;
  const name = decodeUrlText(path.slice(path.lastIndexOf("/") + 1) || path);
  if (name.length <= longest) return name;
  const dot = name.lastIndexOf(".");
  const end = `...${dot < 0 ? "" : name.slice(dot)}`;
  return end.length < longest
    ? name.slice(0, longest - end.length) + end
    : `${name.slice(0, longest - 3)}...`;
}
