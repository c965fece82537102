import { textOn } from "../figures/text-colours";

/** Marks that many diagrams have in their labels, where they would stand among the words: the image holds no markup. */
const lookOfWords = /<\/?(?:b|i|u|em|strong|small|big|sub|sup|code|font|span|center)(?: [^<>]*)?>/gi;

/** A line that gives steps a colour, but not their words, which would have that of the page. */
const fillAlone =
  /^([ \t]*(?:style|classDef)[ \t](?!.*[ \t,]color:).*?[ \t,]fill:[ \t]*)(?!none|transparent)(#?\w+)(?=[ \t,;]|$)/gm;

/** A diagram as it can be drawn, and read on any ground. */
export function drawableSource(source: string): string {
  return source
    .replaceAll(lookOfWords, "")
    .replaceAll(fillAlone, (_, before: string, fill: string) => `${before}${fill},color:${textOn(fill)}`);
}
