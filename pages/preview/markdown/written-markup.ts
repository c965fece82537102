export const namesIn = (text: string): ReadonlySet<string> => new Set(text.split(" "));

/** Gone with all that they hold. Of other elements that aren't named their text remains. */
export const cutElements = namesIn(
  "script style template noscript iframe frame frameset noframes object embed applet audio video canvas select textarea button datalist title",
);

/** May stand without an end. */
const endless = namesIn("br hr wbr p li dt dd tr td th thead tbody tfoot colgroup col rt rp");

/** Hold nothing, or not each other. */
const flat = new Set([...endless, "img", "input", "source"]);

/**
 * An element that never ends is only spoken of, as in "the <title> of a page" or "convert <input> <output>". What is cut
 * would take all after it along. Where no words follow, the end may stand in another block.
 */
export function keepMentioned(markup: string, isGrowing: boolean): string {
  const ends = new Map<string, number>();
  for (const { 1: name, index } of markup.matchAll(/<\/([a-z\d]+)/gi)) ends.set(name!.toLowerCase(), index);
  return markup.replaceAll(
    /<([a-z\d]+)(>(?!<(?!br)[a-z]|\s*(?:\n|$)))?/gi,
    (tag, written: string, end: string | undefined, index: number) => {
      const name = written.toLowerCase();
      if ((ends.get(name) ?? -1) > index) return tag;
      const isAmongWords = end !== undefined && index > 0;
      const isMentioned = cutElements.has(name)
        ? isAmongWords || !isGrowing // its end may be on its way
        : isAmongWords && !isGrowing && !endless.has(name);
      return isMentioned ? `&lt;${tag.slice(1)}` : tag;
    },
  );
}

/** Nobody writes elements deeper within each other. */
const deepest = 50;

/** Leaves elements that stand deeper as text. Each would cost again what all around it do. */
export function withinDepth(markup: string): string {
  let depth = 0;
  return markup.replaceAll(/<(\/?)([a-z][a-z\d]*)/gi, (tag, end: string, name: string) => {
    if (flat.has(name.toLowerCase())) return tag;
    if (!end) depth++;
    const isTooDeep = depth > deepest;
    if (end) depth = Math.max(0, depth - 1);
    return isTooDeep ? `&lt;${tag.slice(1)}` : tag;
  });
}
