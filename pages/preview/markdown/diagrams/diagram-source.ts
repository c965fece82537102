import { textOn } from "../../figures/text-colours";

/** Marks and icons that many diagrams have in their labels, where they would stand among the words: the image holds neither. */
const lookOfWords =
  /<\/?(?:b|i|u|em|strong|small|big|sub|sup|code|font|span|center)(?: [^<>]*)?>|\bfa[bklrs]?:fa-[\w-]+ ?/gi;

/** A line that gives steps a colour, but not their words, which would have that of the page. */
const fillAlone =
  /^([ \t]*(?:style|classDef)[ \t](?!.*[ \t,]color:).*?[ \t,]fill:[ \t]*)(?!none|transparent)(#?\w+)(?=[ \t,;]|$)/gm;

/** Labels are split into words at each sign of comparison, which is lost unless it is written as a code. */
const labels =
  /"[^"]*"|\|(?:"[^"]*"|[^|"\n]*)\||[[({][^[\](){}|"\n]*[\])}]|(?<!-)--\s[^[\](){}|"\n]{1,200}?\s--/g;
const comparisons = /<\/?[a-z]+(?: [a-z-]+=[^<>]*)? ?\/?>|[<>]/gi;
const codes = new Map([
  ["<", "#lt;"],
  [">", "#gt;"],
]);

const flow = /^[ \t]*(?:flowchart|graph)\b/m;

/** Labels that hold brackets need quotes, which writers forget: "A[Water (hot)]" would be a mistake. */
const openLabels =
  /"[^"]*"|(?<=\w)(?:\[(?![[(/\\"])[^[\]\n]*\]|\{(?![{"])[^{}\n]*\})|\|(?:"[^"]*"|[^|\n]*)\|/g;

function withQuotes(label: string): string {
  const text = label.slice(1, -1);
  if (/^.?"/.test(label) || !/[()[\]{}"]/.test(text)) return label;
  return `${label[0]}"${text.replaceAll('"', "#quot;")}"${label.at(-1)}`;
}

/** A diagram as it can be drawn, and read on any ground. */
export function drawableSource(source: string): string {
  const plain = source.replaceAll(lookOfWords, "");
  return (flow.test(source) ? plain.replaceAll(openLabels, withQuotes) : plain)
    .replaceAll(labels, (label) => label.replaceAll(comparisons, (sign) => codes.get(sign) ?? sign))
    .replaceAll(fillAlone, (_, before: string, fill: string) => `${before}${fill},color:${textOn(fill)}`);
}
