import { groupBy } from "#/base/group-by";

/** Something in each state of a project: where both began, ours, and what the cloud has. */
export interface Sides<T> {
  readonly base: T;
  readonly ours: T;
  readonly theirs: T;
}

/** New names by the former ones. */
export type Renames = ReadonlyMap<string, string>;

export interface NameRules<Thing> {
  readonly prefer: "ours" | "theirs";
  /** What a thing says, whatever it is called. One that has come and says what one said that has gone is that one. */
  readonly content?: (thing: Thing) => string;
  /**
   * How much one that has come looks like one that has gone, from 0 to 1. The other side may still have that, and its edits
   * may have arrived before it went.
   */
  readonly likeness?: (gone: Thing, come: Thing, edited: Thing | undefined) => number;
  /** Whether somebody may have given a thing this name in place of another one. Without it, any name can be. */
  readonly isGiven?: (name: string) => boolean;
  /** Whether one has nothing to do with what had its name before. It is only asked when others have come. */
  readonly isAnother?: (before: Thing, now: Thing) => boolean;
  /** Whether two new ones of the same name are one, as after a save whose answer was lost. */
  readonly isOne: (ours: Thing, theirs: Thing, name: string) => boolean;
  /** Whether two new ones are one though they have different names: both sides have brought back what was gone. */
  readonly cameBackApart?: (ours: Thing, theirs: Thing) => boolean;
  /** The next free name. */
  readonly next: (name: string, isTaken: (name: string) => boolean) => string;
}

/** What one thing is called in each state. */
type Names = { -readonly [Side in keyof Sides<string>]?: string };

export const sideNames = ["base", "ours", "theirs"] as const;

/**
 * Finds names under which each thing is called the same everywhere, and no two are. One that somebody has renamed is so for
 * all. Of two new ones with the same name ours takes the next: the cloud doesn't have it yet.
 */
export function settleNames<Thing>(
  things: Sides<ReadonlyMap<string, Thing>>,
  rules: NameRules<Thing>,
): Sides<Renames> {
  const { base, ours, theirs } = things;
  const renamed = {
    ours: findRenames(base, ours, theirs, rules),
    theirs: findRenames(base, theirs, ours, rules),
  };
  const targets = { ours: new Set(renamed.ours.values()), theirs: new Set(renamed.theirs.values()) };
  const nameIn = (side: "ours" | "theirs", name: string) =>
    renamed[side].get(name) ?? (things[side].has(name) && !targets[side].has(name) ? name : undefined);
  const all: Names[] = [...base.keys()].map((name) => ({
    base: name,
    ours: nameIn("ours", name),
    theirs: nameIn("theirs", name),
  }));
  const news = new Map<string, Names>();
  const isNew = (name: string, side: "ours" | "theirs") =>
    (!base.has(name) || renamed[side].has(name)) && !targets[side].has(name);
  for (const name of theirs.keys()) if (isNew(name, "theirs")) news.set(name, { theirs: name });
  all.push(...news.values());
  for (const [name, thing] of ours) {
    if (!isNew(name, "ours")) continue;
    const same = news.get(name);
    const isSame = (other: Names) => !other.ours && rules.cameBackApart?.(thing, theirs.get(other.theirs!)!);
    const found =
      same && rules.isOne(thing, theirs.get(name)!, name)
        ? same
        : rules.cameBackApart && [...news.values()].find(isSame);
    if (found) found.ours = name;
    else all.push({ ours: name });
  }

  const taken = new Set<string>();
  const isTaken = (name: string) => taken.has(name) || sideNames.some((side) => things[side].has(name));
  const settled = {
    base: new Map<string, string>(),
    ours: new Map<string, string>(),
    theirs: new Map<string, string>(),
  };
  const wanted = all.map((names) => [names, wantedName(names, rules.prefer)] as const);
  // What the cloud has comes first.
  const isTheirs = ([names, name]: (typeof wanted)[number]) => names.theirs === name;
  for (const [names, name] of [...wanted.filter(isTheirs), ...wanted.filter((item) => !isTheirs(item))]) {
    const free = taken.has(name) ? rules.next(name, isTaken) : name;
    taken.add(free);
    for (const side of sideNames) {
      const former = names[side];
      if (former !== undefined && former !== free) settled[side].set(former, free);
    }
  }
  return settled;
}

function wantedName({ base, ours, theirs }: Names, prefer: "ours" | "theirs"): string {
  const [first, second] = prefer === "ours" ? [ours, theirs] : [theirs, ours];
  if (base === undefined) return theirs ?? ours!;
  return [first, second].find((name) => name !== undefined && name !== base) ?? base;
}

type Things<Thing> = ReadonlyMap<string, Thing>;

function findRenames<Thing>(
  base: Things<Thing>,
  side: Things<Thing>,
  other: Things<Thing>,
  { content, likeness, isGiven, isAnother }: NameRules<Thing>,
): Renames {
  const come = new Map([...side].filter(([name]) => !base.has(name) && (!isGiven || isGiven(name))));
  if (come.size === 0 || !content) return new Map();
  const replaced = [...side].filter(([name, thing]) => base.has(name) && isAnother?.(base.get(name)!, thing));
  for (const [name, thing] of replaced) come.set(name, thing);
  const gone = new Map([...base].filter(([name]) => !side.has(name) || come.has(name)));
  const same = findSame(gone, come, content);
  if (!likeness) return same;
  for (const [from, to] of same) {
    gone.delete(from);
    come.delete(to);
  }
  if (isMuchToCompare(gone, come, content)) return same;
  const alike = findAlike(gone, come, (from, to) =>
    likeness(gone.get(from)!, come.get(to)!, other.get(from)),
  );
  return new Map([...same, ...alike]);
}

/** Those that say the same, in their order: a table may have thousands of equal rows. */
function findSame<Thing>(
  gone: Things<Thing>,
  come: Things<Thing>,
  content: (thing: Thing) => string,
): Renames {
  const [goneByContent, comeByContent] = [gone, come].map((things) =>
    groupBy(things.keys(), (name) => content(things.get(name)!)),
  );
  const renames = new Map<string, string>();
  for (const [own, names] of goneByContent!) {
    const newNames = comeByContent!.get(own) ?? [];
    names.slice(0, newNames.length).forEach((name, index) => renames.set(name, newNames[index]!));
  }
  return renames;
}

/** So many letters are compared in about a tenth of a second. Where more have other names at once, they count as new. */
const mostCompared = 4_000_000;

function isMuchToCompare<Thing>(
  gone: Things<Thing>,
  come: Things<Thing>,
  content: (thing: Thing) => string,
): boolean {
  const lengthOf = (things: Things<Thing>) =>
    [...things.values()].reduce((length, thing) => length + content(thing).length, 0);
  return lengthOf(gone) * come.size + lengthOf(come) * gone.size > mostCompared;
}

/** Those that look alike, the most alike first. */
function findAlike(
  gone: Things<unknown>,
  come: Things<unknown>,
  likeness: (from: string, to: string) => number,
): Renames {
  const pairs = [...gone.keys()].flatMap((from) =>
    Array.from(come.keys(), (to) => ({ from, to, look: likeness(from, to) })),
  );
  const renames = new Map<string, string>();
  const taken = new Set<string>();
  for (const { from, to, look } of pairs.toSorted((a, b) => b.look - a.look)) {
    if (look <= 0.5 || renames.has(from) || taken.has(to)) continue;
    renames.set(from, to);
    taken.add(to);
  }
  return renames;
}
