/** Code as markup that tells its colours, and how many lines it has. */
export interface ColouredPiece {
  readonly markup: string;
  readonly lines: number;
}

/** Tokens that look like the code around them. Data consists of them by half. */
const withoutColour = /<span class="hljs-(?:punctuation|operator)">([^<]*)<\/span>/g;

/** A piece ends with the line that has so many of either. */
const enough = { lines: 100, colours: 500 };

/** A line with more of them takes long to lay out, and nobody reads it. */
const mostColours = 2000;

/** Code within texts within code, as templates have it, is coloured no deeper: browsers are slow with elements in elements. */
const deepest = 20;

/** Cuts the markup of code, so that a page needs to lay out only those of its lines that one sees. */
export function colouredPieces(markup: string): readonly ColouredPiece[] {
  const whole = markup.replaceAll(withoutColour, "$1");
  const pieces: ColouredPiece[] = [];
  /** The elements around this place, which may go on in the next piece. */
  const open: string[] = [];
  let depth = 0;
  let text = "";
  let start = 0;
  let lines = 0;
  let colours = 0;
  const take = (end: number) => {
    text += whole.slice(start, end);
    start = end;
  };
  const endPiece = () => {
    const isReadable = colours <= mostColours;
    pieces.push({
      markup: isReadable ? text + "</span>".repeat(open.length) : text.replaceAll(/<[^>]*>/g, ""),
      lines,
    });
    [text, lines, colours] = [open.join(""), 0, 0];
  };
  for (const { 0: mark, index } of whole.matchAll(/<\/?span[^>]*>|\n/g)) {
    if (mark === "\n") {
      lines++;
      if (lines < enough.lines && colours < enough.colours) continue;
      take(index + 1);
      endPiece();
      continue;
    }
    const isEnd = mark === "</span>";
    if (!isEnd) depth++;
    if (depth > deepest) {
      take(index);
      start += mark.length;
    } else if (isEnd) open.pop();
    else {
      open.push(mark);
      colours++;
    }
    if (isEnd) depth--;
  }
  if (start < whole.length) {
    take(whole.length);
    lines++;
    endPiece();
  }
  return pieces;
}
