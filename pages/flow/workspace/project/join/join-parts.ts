import { commonItems } from "./common-items";
import { joinOrder } from "./join-order";

/** A value in a file, with its name and all that stands around it there. */
export interface Part<Self> {
  /** A key, or what names an entry in its list. */
  readonly name: string;
  /** By name, in their order. Nothing for a single value. */
  readonly entries: ReadonlyMap<string, Self> | undefined;
  /** Entries of some lists are known by nothing but what they say: one that is edited is another one. */
  readonly hasNames: boolean;
  /** What is left of it where somebody has taken all of it away: those lists and maps stay that only hold other things. */
  readonly emptied: Self | undefined;
  /** It goes only when nobody has edited it meanwhile, whoever is preferred. */
  readonly isThing: boolean;
  /** The value as text, for people to copy. */
  readonly content: string;
  /** Whether it stands there in the same way. */
  equals(other: Self): boolean;
  /** Whether it says the same, however that is written. */
  says(other: Self): boolean;
  /** The same with other entries, or with its own, and with what only the other one has changed around them. */
  joinedWith(other: Self, base: Self | undefined, entries?: readonly Self[]): Self;
}

/** Hears of a value that gave way to another one; of nothing where it had been taken away. */
export type Tell = (place: readonly string[], value: string | undefined) => void;

/** Joins what two have changed in a value since both knew `base`. Where both have changed the same, that of `first` stays. */
export function joinParts<P extends Part<P>>(
  base: P | undefined,
  first: P | undefined,
  second: P | undefined,
  place: readonly string[],
  tell: Tell,
): P | undefined {
  if (isSame(first, second) || isSame(second, base)) return first;
  if (isSame(first, base)) return second;
  if (!first || !second) {
    const edited = first ?? second!;
    const { emptied } = edited;
    if (emptied) {
      const entries = joinEntries(base, first ?? emptied, second ?? emptied, place, tell);
      if (entries) return entries.length > 0 ? edited.joinedWith(edited, base, entries) : undefined;
    }
    if (!saysMore(edited, base!)) return undefined;
    const stays = edited === first || edited.isThing;
    tell(place, stays ? undefined : edited.content);
    return stays ? edited : undefined;
  }
  const entries = joinEntries(base, first, second, place, tell);
  if (entries) return first.joinedWith(second, base, entries);
  if (base && first.says(base)) return second.joinedWith(first, base);
  if (!first.says(second) && !(base && second.says(base))) tell(place, second.content);
  return first.joinedWith(second, base);
}

/** Whether somebody has written something there. Who has only taken something away needs nothing of the rest. */
export function saysMore<P extends Part<P>>(part: P, base: P): boolean {
  if (part.says(base)) return false;
  const [former, entries] = [base.entries, part.entries];
  if (!former || !entries) return true;
  return [...entries].some(([name, entry]) => {
    const known = former.get(name);
    return !known || saysMore(entry, known);
  });
}

function isSame<P extends Part<P>>(a: P | undefined, b: P | undefined): boolean {
  return a === b || (a !== undefined && b !== undefined && a.equals(b));
}

/** Nothing where one of them is a single value, or a list that can't be joined by its entries. */
function joinEntries<P extends Part<P>>(
  base: P | undefined,
  first: P,
  second: P,
  place: readonly string[],
  tell: Tell,
): readonly P[] | undefined {
  const former = base?.entries ?? new Map<string, P>();
  const sides = [first.entries, second.entries] as const;
  if (!sides[0] || !sides[1]) return undefined;
  const hasNames = first.hasNames && second.hasNames;
  if (!hasNames && !sides.every((entries) => onlyAddsOrRemoves(former, entries!))) return undefined;
  return joinOrder([...former.keys()], [...sides[0].keys()], [...sides[1].keys()]).flatMap((name) => {
    const [own, other] = sides.map((entries) => entries!.get(name));
    return joinParts(former.get(name), own, other, [...place, name], tell) ?? [];
  });
}

function onlyAddsOrRemoves(
  base: ReadonlyMap<string, unknown>,
  entries: ReadonlyMap<string, unknown>,
): boolean {
  const [former, names] = [[...base.keys()], [...entries.keys()]];
  let [start, position] = [0, 0];
  return [...commonItems(former, names), [former.length, names.length] as const].every(([end, next]) => {
    const isReplaced = start < end && position < next;
    [start, position] = [end + 1, next + 1];
    return !isReplaced;
  });
}
