/** Why something may not have a name. */
export type NameFault = "empty" | "invalid" | "taken";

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
  const dot = name.lastIndexOf(".");
  const end = dot > 0 ? dot : name.length;
  for (let count = 1; count <= mostTries; count++) yield `${name.slice(0, end)}(${count})${name.slice(end)}`;
}
