import type { ScriptExecutor } from "#/pages/flow/model/handle-definition";

/** The languages that people can choose for a script, in this order. */
export const executorOptions = [
  { value: "python", label: "Python" },
  { value: "nodejs", label: "Node.js" },
] as const;

const otherLabels = new Map([
  ["shell", "Shell"],
  ["connector", "Connector"],
]);

/** The name, when a handle can be of a script in that language. */
export function asBuiltinExecutor(name: string | undefined): ScriptExecutor | undefined {
  return executorOptions.find(({ value }) => value === name)?.value;
}

/** What people call that which runs a block. @public */
export function getExecutorLabel(name: string | undefined): string {
  if (!name) return "";
  return executorOptions.find(({ value }) => value === name)?.label ?? otherLabels.get(name) ?? name;
}
