import type { ScriptExecutor } from "#/pages/flow/model/handle-definition";

/** The languages that people can choose for a script, in this order. */
export const executorOptions = [
  { value: "python", label: "Python" },
  { value: "nodejs", label: "Node.js" },
] as const;

/** The name, when a handle can be of a script in that language. */
export function asBuiltinExecutor(name: string | undefined): ScriptExecutor | undefined {
  return executorOptions.find(({ value }) => value === name)?.value;
}
