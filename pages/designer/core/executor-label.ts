/** The languages that people can choose for a script, in this order. */
export const executorOptions = [
  { value: "python", label: "Python" },
  { value: "nodejs", label: "Node.js" },
] as const;

const otherLabels = new Map([
  ["shell", "Shell"],
  ["connector", "Connector"],
]);

/** What people call that which runs a block. */
export function getExecutorLabel(name: string | undefined): string {
  if (!name) return "";
  return executorOptions.find(({ value }) => value === name)?.label ?? otherLabels.get(name) ?? name;
}
