import { isRecord } from "#/base/is-record";
import { listOf } from "#/base/read-fields";
import type { AgentExample } from "#/pages/client/records/agent";

/** The places in an agent's sample message that an example can fill. */
export function slotKeysOf(slotConfig: unknown): readonly string[] {
  return listOf(slotConfig)
    .filter(isRecord)
    .flatMap(({ type, key }) =>
      (type === "input" || type === "select") && typeof key === "string" ? key : [],
    );
}

/** Pictures alone stand in a grid. In any other list there is no place for them. */
export function shownExamples(examples: readonly AgentExample[]): readonly AgentExample[] {
  return examples.every(({ type }) => type === "grid")
    ? examples
    : examples.filter(({ type }) => type === "list");
}
