import type { OutputHandleDef } from "../handle-definition";
import { pythonTyping } from "./python-typing";
import { jsDocTyping, typeScriptTyping } from "./typescript-typing";

const writers = { typescript: typeScriptTyping, javascript: jsDocTyping, python: pythonTyping };

export type ScriptLanguage = keyof typeof writers;

const languagesOfEndings = [
  [".ts", "typescript"],
  [".js", "javascript"],
  [".py", "python"],
] as const;

export function scriptLanguageOf(entry: string): ScriptLanguage | undefined {
  return languagesOfEndings.find(([ending]) => entry.endsWith(ending))?.[1];
}

/** Declares the inputs and outputs of a block at the head of its script, in the script's language. */
export function scriptTyping(
  language: ScriptLanguage,
  inputs: readonly OutputHandleDef[] = [],
  outputs: readonly OutputHandleDef[] = [],
): string {
  return `${writers[language](inputs, outputs)}\n`;
}
