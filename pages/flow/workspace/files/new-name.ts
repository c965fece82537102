import { findNameProblem, type NameProblem } from "../../model/manifest-name";

/** A flow or block can't get the name that somebody has given. */
export class NameError extends Error {
  override readonly name = "NameError";

  constructor(
    readonly problem: NameProblem,
    name: string,
  ) {
    super(messages[problem](name));
  }
}

const messages: Readonly<Record<NameProblem, (name: string) => string>> = {
  empty: () => "A name is missing",
  invalid: (name) => `Invalid block name: ${name}`,
  taken: (name) => `"${name}" exists already`,
};

/** Fails for a name that can't be given. Nodes name blocks in references, which hold nothing but letters and digits. */
export function checkNewName(name: string, isBlock: boolean, isTaken: (name: string) => boolean): void {
  const problem = isBlock && /[^\w-]/.test(name) ? "invalid" : findNameProblem(name, isTaken);
  if (problem) throw new NameError(problem, name);
}
