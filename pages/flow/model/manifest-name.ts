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

/** The next of numbered names: "+slotflow#1", "+slotflow#2". */
export function nextNumberedName(base: string, isTaken: (name: string) => boolean): string {
  let number = 1;
  while (isTaken(`${base}#${number}`)) number++;
  return `${base}#${number}`;
}

/** Tells whether a script's node still has the title that it was given when it was made. */
export function isScriptletDefaultTitle(title: string): boolean {
  return /^(?:JavaScript|TypeScript|Python) #\d+$/.test(title);
}
