export interface TextPiece {
  readonly text: string;
  /** Where the piece leads: an address, or a path with the number of a line. */
  readonly href?: string;
}

/** Behind so many letters a text is words alone: what a tool writes may hold a hundred thousand links. */
const mostSearched = 300_000;

/** Cuts the beginning of a text, and leaves the rest as it is. */
export function splitBeginning(
  text: string,
  split: (beginning: string) => readonly TextPiece[],
): readonly TextPiece[] {
  const rest = text.slice(mostSearched);
  return [...split(text.slice(0, mostSearched)), ...(rest ? [{ text: rest }] : [])];
}

/** The longest text that can be a link. */
const longestLink = 1024;

/** What links look like, in the order in which they are tried: addresses, and places in code as errors tell them. */
const patterns = [
  /(?<link>(?<path>(?:https?:\/\/|file:|\/zavik-driver\/)[^\s)]*))/,
  /^ *File (?<link>"(?<path>.*)"(?:, line (?<line>\d+))?)/,
  /^ +at (?:async )?[^ ]+ \((?<link>(?<path>.*))\)/,
] as const;

/** Cuts a text into links, of which a line has one at most, and what stands between them. */
export function splitTextLinks(text: string): readonly TextPiece[] {
  const pieces: TextPiece[] = [];
  let end = 0;
  let lineStart = 0;
  for (const line of text.split("\n")) {
    const found = linkIn(line);
    if (found) {
      const start = lineStart + line.indexOf(found.text);
      if (start > end) pieces.push({ text: text.slice(end, start) });
      pieces.push(found);
      end = start + found.text.length;
    }
    lineStart += line.length + 1;
  }
  if (end < text.length) pieces.push({ text: text.slice(end) });
  return pieces;
}

function linkIn(line: string): Required<TextPiece> | undefined {
  for (const pattern of patterns) {
    const { link = "", path = "", line: number } = pattern.exec(line)?.groups ?? {};
    if (link && path.includes("/") && link.length <= longestLink) {
      return { text: link, href: number ? `${path}:${number}` : path };
    }
  }
  return undefined;
}
