/** Why something may not have a name. */
export type NameFault = "empty" | "invalid" | "taken" | "gone";

export class EntryNameError extends Error {
  override readonly name = "EntryNameError";

  constructor(
    readonly fault: NameFault,
    readonly entryName: string,
  ) {
    const reasons = {
      empty: "File name cannot be empty",
      invalid: "File name contains invalid characters",
      taken: `"${entryName}" already exists`,
      gone: `"${entryName}" is not there any more`,
    };
    super(reasons[fault]);
  }
}

/** Fails when no file or folder may be called so. */
export function checkEntryName(name: string): void {
  if (name.trim() === "") throw new EntryNameError("empty", name);
  if (/[/\\]/.test(name) || name === "." || name === "..") throw new EntryNameError("invalid", name);
}

const mostTries = 50;

/** The names that a new file may get, one after the other: report.pdf, report(1).pdf, report(2).pdf. */
export function* freeNameCandidates(name: string): Generator<string> {
  yield name;
  const stem = stemOf(name);
  for (let count = 1; count <= mostTries; count++) yield `${stem}(${count})${name.slice(stem.length)}`;
}

/** The name without its ending, with which all of these begin. */
export function stemOf(name: string): string {
  const dot = name.lastIndexOf(".");
  return dot > 0 ? name.slice(0, dot) : name;
}
