import Fuse from "fuse.js";
import type { IconSet } from "./icon-library";
import { emojiForText } from "./icon-set";

const indexes = new WeakMap<IconSet, Fuse<string>>();

/** The icons whose names are like the text, the best first; else the icon for the emoji that was typed. */
export function searchIcons(set: IconSet, text: string): readonly string[] {
  let index = indexes.get(set);
  if (!index) {
    index = new Fuse(set.names, { threshold: 0.35, ignoreLocation: true });
    indexes.set(set, index);
  }
  const found = index.search(text).map(({ item }) => item);
  if (found.length > 0) return found;
  const emoji = emojiForText(set.chars, text);
  return emoji ? [emoji] : [];
}
