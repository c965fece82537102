import { beginOfRows } from "./formulas/formula-syntax";

/** Nobody writes more lines, one after the other, of which only the next one tells what they are. */
const mostOpenLines = 20;

/** To follow the marks in a longer line takes too long to do it for every word that comes. */
const longestLine = 4000;

/**
 * What to show of markdown whose end is still to come, so that nothing on the page takes its look back: open marks are
 * closed, and what may yet turn out to be something else waits.
 */
export function shownWhileGrowing(source: string, openLines = 0): string {
  const lineStart = source.lastIndexOf("\n") + 1;
  const before = source.slice(0, lineStart);
  const line = source.slice(lineStart);
  if (isInCode(before)) return /^[ \t>]*(`+|~+)$/.test(line) ? before : source;
  const formula = openFormula(source);
  if (formula !== undefined) return source.slice(0, formula);
  // A rule, a heading, the next item, the border of a table or the language of code: only what follows can tell.
  const isOpen =
    /^(?=.)[\s>*+=_#|:~`$\\-]*(?:\d+[.)]?\s*|\[[ x]?\]?\s*|(?<=```|~~~).*|(?<=^[\s>]*\\)[a-z]+(?:\{\w*\*?)?)?$/is.test(
      line,
    ) && openLines < mostOpenLines;
  if (isOpen) return lineStart ? shownWhileGrowing(before.slice(0, -1), openLines + 1) : "";
  // The head of a table is one once its border has come.
  const lastStart = source.lastIndexOf("\n", source.length - 2) + 1;
  const previousStart = source.lastIndexOf("\n", lastStart - 2) + 1;
  const hasNoHead = !source.slice(previousStart, lastStart).includes("|");
  if (/^\s*\|/.test(source.slice(lastStart)) && hasNoHead) return source.slice(0, lastStart);
  return line.length > longestLine ? source : before + closeMarks(line);
}

/** Tells whether a fence is open at the end. */
function isInCode(source: string): boolean {
  let open = "";
  for (const [, marks = "", rest = ""] of source.matchAll(
    /^(?:[ \t>]|[-*+] |\d+[.)] )*(`{3,}|~{3,})(.*)$/gm,
  )) {
    if (!open) open = marks;
    else if (marks.startsWith(open) && !rest.trim()) open = "";
  }
  return open !== "";
}

/** Where a formula of several lines begins that hasn't ended. */
function openFormula(source: string): number | undefined {
  const starts = new RegExp(`^[ \\t>]*(\\$\\$|\\\\\\[|${beginOfRows})`, "gm");
  for (const { 0: blankLine, index } of source.matchAll(/\n[ \t]*\n/g)) {
    starts.lastIndex = index + blankLine.length;
  }
  for (let start = starts.exec(source); start; start = starts.exec(source)) {
    const mark = start[2] ? `\\end{${start[2]}}` : start[1] === "$$" ? "$$" : "\\]";
    const end = source.indexOf(mark, starts.lastIndex);
    if (end < 0) return start.index;
    starts.lastIndex = end + mark.length;
  }
  return undefined;
}

const patternOf = (...alternatives: readonly string[]) => new RegExp(alternatives.join("|"), "gi");

/** Marks that have both their ends. What stands between them is none of our business. */
const completeMarks = patternOf(
  String.raw`\\\(.*?\\\)|\\\[.*?\\\]|\$\$.+?\$\$|\$(?![\s\d]).+?\$|\\end\{.*?\}`, // formulas
  String.raw`\\[^([]`, // escaped signs
  "(?<!`)(`+)(?!`).*?(?<!`)\\1(?!`)", // code
  String.raw`!?\[[^[\]]*\]\((?:[^()]|\([^()]*\))*\)`, // links and pictures
  "<[a-z/!][^<>]*>", // markup
);

/** What has begun, and whose look is unknown until it has ended. */
const openMarks = patternOf(
  // Formulas. One without powers or braces would have ended by then: "$HOME" is none.
  String.raw`\\[([]|\$\$|\$(?![\s\d])(?=.{0,100}(?:$|[\^{]))`,
  String.raw`(?<!\w)__[a-z][a-z\d_]*\s*$`, // bold words, or a name such as "__init__"
  String.raw`!\[|<[a-z/!]`, // pictures and markup
  String.raw`[\\!<]$|&[a-z\d#]*$`, // whatever these signs begin
);

const hideCompleteMarks = (line: string) => line.replace(completeMarks, (mark) => "x".repeat(mark.length));

/** Ends the marks that are open at the end of a line, and leaves away those whose look is still unknown. */
function closeMarks(line: string): string {
  const open = hideCompleteMarks(line);
  const waiting = open.search(openMarks);
  const codeStart = open.indexOf("`");
  if (waiting >= 0 && (codeStart < 0 || waiting < codeStart)) return closeEmphasis(line.slice(0, waiting));
  if (codeStart >= 0) {
    const [marks] = /`+/.exec(open)!;
    const code = line.slice(codeStart);
    return closeEmphasis(line.slice(0, codeStart), code === marks ? "" : code + marks);
  }
  // A link is its text as long as its address is unknown.
  const link = /\[([^[\]]{0,80})(?:\](?:\([^()]*)?)?$/.exec(open);
  // The mark of a footnote is there at once.
  if (link?.[1]!.startsWith("^")) return closeEmphasis(line.slice(0, link.index));
  if (!link) return closeEmphasis(line);
  const textStart = link.index + 1;
  return closeEmphasis(line.slice(0, link.index) + line.slice(textStart, textStart + link[1]!.length));
}

/** Ends what is bold, italic or struck through, behind the code that may stand in it. */
function closeEmphasis(line: string, code = ""): string {
  const text = code ? line : line.replace(/(?<![*_~\s])[*_~\s]+$/, "");
  const open: string[] = [];
  for (const { 0: marks, index } of hideCompleteMarks(text).matchAll(/\*+|_+|~~/g)) {
    let left = marks.length;
    const [previous = " ", next = code ? "x" : " "] = [text[index - 1], text[index + left]];
    const isWithinWord = marks[0] === "_" && /\w/.test(previous) && /\w/.test(next);
    while (left && open.at(-1)?.[0] === marks[0] && /\S/.test(previous) && left >= open.at(-1)!.length) {
      left -= open.pop()!.length;
    }
    if (left && /\S/.test(next) && !isWithinWord) open.push(marks.slice(0, left));
  }
  return text + code + open.reverse().join("");
}
