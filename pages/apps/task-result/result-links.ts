import { isWebAddress } from "#/base/web-address";
import { isCloudFilePath, USER_STORAGE_PATH } from "#/pages/client/workspace-paths";
import type { TextPiece } from "#/pages/preview/json/text-links";

const ends = '\\s<>"{}|\\\\^`[\\]';
/** They end an address in a text, too. Names of files may hold them. */
const chineseSigns = "，。、；：！？（）《》「」【】“”";
const link = new RegExp(`https?://[^${ends}${chineseSigns}]+|${USER_STORAGE_PATH}/[^${ends}]+`, "g");
/** One that stands alone is meant as it is. */
const loneLink = new RegExp(`^https?://[^${ends}]+$`);

/** What follows an address in brackets, in markdown, or at the end of a sentence. */
const afterLink = /(?<!\([^)]*)\).*|(?<![.,;:!?'])[.,;:!?']+$/s;

/** Tells whether a text names one of the user's own cloud files, as blocks do. */
export function isStoredFile(text: string): boolean {
  return isCloudFilePath(text) && !text.endsWith("/") && !text.includes("\n");
}

/** Cuts what a block has written into links and the rest. Nothing leads elsewhere than to the web and the user's files. */
export function splitResultLinks(text: string): readonly TextPiece[] {
  // Names of files may hold spaces.
  if (isStoredFile(text) || (loneLink.test(text) && isWebAddress(text))) return [{ text, href: text }];
  const pieces: TextPiece[] = [];
  let end = 0;
  for (const { 0: match, index } of text.matchAll(link)) {
    const found = match.replace(afterLink, "");
    if (!isWebAddress(found) && !isStoredFile(found)) continue;
    if (index > end) pieces.push({ text: text.slice(end, index) });
    pieces.push({ text: found, href: found });
    end = index + found.length;
  }
  if (end < text.length) pieces.push({ text: text.slice(end) });
  return pieces;
}

/** To look through more values and letters takes longer than anybody waits for a link. */
const longestSearch = 1_000_000;

/** The first links in whatever a block has given, each once, in their order. */
export function linksIn(value: unknown, most = Infinity): readonly string[] {
  const links = new Set<string>();
  const rest = [value];
  let left = longestSearch;
  while (rest.length > 0 && links.size < most && left > 0) {
    const next = rest.pop();
    if (typeof next === "string") {
      const pieces = next.includes("/") ? splitResultLinks(next.slice(0, left)) : []; // most values are words
      for (const { href } of pieces) if (href) links.add(href);
      left -= next.length;
    } else if (typeof next === "object" && next !== null) {
      // One by one: a call takes no more than some 100,000 values.
      for (const inner of Object.values(next).slice(0, left).toReversed()) rest.push(inner);
    }
    left--;
  }
  return [...links].slice(0, most);
}
