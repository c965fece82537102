import { textOn } from "../figures/text-colours";

/** Marks that many diagrams have in their labels, where they would stand among the words: the image holds no markup. */
const lookOfWords = /<\/?(?:b|i|u|em|strong|small|big|sub|sup|code|font|span|center)(?: [^<>]*)?>/gi;

/** A line that gives steps a colour, but not their words, which would have that of the page. */
const fillAlone =
  /^([ \t]*(?:style|classDef)[ \t](?!.*[ \t,]color:).*?[ \t,]fill:[ \t]*)(?!none|transparent)(#?\w+)(?=[ \t,;]|$)/gm;

/** Labels are split into words at each sign of comparison, which is lost unless it is written as a code. */
const labels = /"[^"]*"|\|[^|"\n]*\||[[({][^[\](){}|"\n]*[\])}]|--\s[^[\](){}|"\n]{1,200}?\s--/g;
const comparisons = /<\/?[a-z]+(?: [a-z-]+=[^<>]*)? ?\/?>|[<>]/gi;
const codes = new Map([
  ["<", "#lt;"],
  [">", "#gt;"],
]);

/** A diagram as it can be drawn, and read on any ground. */
export function drawableSource(source: string): string {
  return source
    .replaceAll(lookOfWords, "")
    .replaceAll(labels, (label) => label.replaceAll(comparisons, (sign) => codes.get(sign) ?? sign))
    .replaceAll(fillAlone, (_, before: string, fill: string) => `${before}${fill},color:${textOn(fill)}`);
}
