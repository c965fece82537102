import Fuse from "fuse.js";
import { oncePerObject } from "#/base/once-per-object";
import type { IconSet } from "./icon-library";
import { emojiForText } from "./icon-set";

const indexOf = oncePerObject(
  ({ names }: IconSet) => new Fuse(names, { threshold: 0.35, ignoreLocation: true }),
);

/** The icons whose names are like the text, the best first; else the icon for the emoji that was typed. */
export function searchIcons(set: IconSet, text: string): readonly string[] {
  const found = indexOf(set)
    .search(text)
    .map(({ item }) => item);
  if (found.length > 0) return found;
  const emoji = emojiForText(set.chars, text);
  return emoji ? [emoji] : [];
}
