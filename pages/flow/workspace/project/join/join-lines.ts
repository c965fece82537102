import { commonItems } from "./common-items";

export interface JoinedLines {
  readonly text: string;
  /** Passages that gave way to others. Nothing where lines had only been taken away. */
  readonly lost: readonly (string | undefined)[];
}

/** Lines that stand in the place of others. */
interface Passage {
  readonly start: number;
  readonly end: number;
  readonly lines: readonly string[];
}

/** Joins what two have changed in a text, line by line. Where they have changed the same lines, those of `first` stay. */
export function joinLines(base: string, first: string, second: string): JoinedLines {
  const [formerLines, firstLines, secondLines] = [base, first, second].map((text) => text.split(/\r?\n/));
  const sides = [passages(formerLines!, firstLines!), passages(formerLines!, secondLines!)] as const;
  // Passages, not lines: a call takes no more than some 100,000 values.
  const joined: (readonly string[])[] = [];
  const lost: (string | undefined)[] = [];
  let position = 0;
  while (sides.some((side) => side.length > 0)) {
    const place = takeNext(sides);
    const [own, other] = place.changes.map((changes) => linesAfter(formerLines!, place, changes));
    joined.push(formerLines!.slice(position, place.start));
    position = place.end;
    const isChanged = place.changes.map((changes) => changes.length > 0);
    if (!isChanged[0]) joined.push(other!);
    else if (!isChanged[1] || own!.join("\n") === other!.join("\n")) joined.push(own!);
    // Both have written something new in the same place: there is room for both.
    else if (place.start === place.end && base.trim() !== "") joined.push(withAll(own!, other!));
    else {
      joined.push(own!);
      lost.push(other!.length > 0 ? other!.join("\n") : undefined);
    }
  }
  joined.push(formerLines!.slice(position));
  return { text: joined.flat().join(first.includes("\r\n") ? "\r\n" : "\n"), lost };
}

function passages(former: readonly string[], lines: readonly string[]): Passage[] {
  const found: Passage[] = [];
  let [start, position] = [0, 0];
  for (const [end, next] of [...commonItems(former, lines), [former.length, lines.length] as const]) {
    if (start < end || position < next) found.push({ start, end, lines: lines.slice(position, next) });
    [start, position] = [end + 1, next + 1];
  }
  return found;
}

/** Takes the next changes off the lists: one, or several that overlap. */
function takeNext(sides: readonly [Passage[], Passage[]]) {
  const changes: [Passage[], Passage[]] = [[], []];
  let [start, end] = [Infinity, -1];
  for (;;) {
    const [own, other] = [sides[0][0], sides[1][0]];
    const side =
      !own || (other && (other.start < own.start || (other.start === own.start && other.end < own.end)))
        ? 1
        : 0;
    const next = sides[side][0];
    const isApart = next && next.start >= end && !(next.start === start && next.end === start);
    if (!next || (end >= 0 && isApart)) return { start, end, changes };
    changes[side].push(sides[side].shift()!);
    start = Math.min(start, next.start);
    end = Math.max(end, next.end);
  }
}

function linesAfter(
  former: readonly string[],
  place: { readonly start: number; readonly end: number },
  changes: readonly Passage[],
): readonly string[] {
  const lines: (readonly string[])[] = [];
  let position = place.start;
  for (const { start, end, lines: own } of changes) {
    lines.push(former.slice(position, start), own);
    position = end;
  }
  return [...lines, former.slice(position, place.end)].flat();
}

/** The lines of both, those that are in both once. */
function withAll(first: readonly string[], second: readonly string[]): readonly string[] {
  const all: (readonly string[])[] = [];
  let [left, right] = [0, 0];
  for (const [nextLeft, nextRight] of [
    ...commonItems(first, second),
    [first.length, second.length] as const,
  ]) {
    all.push(
      first.slice(left, nextLeft),
      second.slice(right, nextRight),
      first.slice(nextLeft, nextLeft + 1),
    );
    [left, right] = [nextLeft + 1, nextRight + 1];
  }
  return all.flat();
}
