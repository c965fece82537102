import { nextName } from "#/base/free-name";

/** What is wrong with a name that somebody wants to give to a flow or a block. */
export type NameProblem = "empty" | "invalid" | "taken";

/** A name is that of a folder too, so it must not lead anywhere else. */
export function findNameProblem(name: string, isTaken: (name: string) => boolean): NameProblem | undefined {
  if (!name.trim()) return "empty";
  // oxlint-disable-next-line no-control-regex -- these can't stand in a name
  if (/[/\\\u0000-\u001F]|^\.+$|^__proto__$|^\s|\s$/.test(name)) return "invalid";
  return isTaken(name) ? "taken" : undefined;
}

/** The name itself while it is free, or else one that tells that it is a copy. */
export function nameOfCopy(name: string, isTaken: (name: string) => boolean): string {
  return isTaken(name) ? nameOfCopy(`${name}-copy`, isTaken) : name;
}

/** A free name for a new block with a title: "product-photos", or "block-1" where the title has no Latin letters. */
export function freeNameFor(title: string, isTaken: (name: string) => boolean): string {
  const words = title
    .normalize("NFKD")
    .toLowerCase()
    .replaceAll(/[\p{M}'’]/gu, "");
  const name = (words.match(/[a-z0-9_]+/g) ?? []).join("-").slice(0, 40);
  if (!/[a-z]/.test(name)) return nextName("block-0", isTaken);
  return isTaken(name) ? nextName(`${name}-1`, isTaken) : name;
}

/** The title of a script's node, unless it is the one that the node was given when it was made. */
export function nonDefaultScriptletTitle(title: string | undefined): string | undefined {
  return title && !/^(?:JavaScript|TypeScript|Python) #\d+$/.test(title) ? title : undefined;
}

/**
 * What a new block is called that is made of a node with this title: a name that blocks can have, or nothing where the
 * title tells no more than the language of a script.
 */
export function defaultBlockNameFromTitle(title: string): string {
  const name = title
    .replace(/#.*$/s, "")
    .trim()
    .replaceAll(/\s/g, "_")
    .replaceAll(/[^\w-]/g, "")
    .toLowerCase();
  return ["javascript", "typescript", "python"].includes(name) ? "" : name;
}
