import { type InputHandleDef, isHandleGroup } from "#/pages/flow/model/handle-definition";
import type { RunnableBlock } from "./input-values";

interface InputGroup {
  readonly group: string;
  readonly defaultCollapsed: boolean;
  readonly handleDefs: InputHandleDef[];
}

interface GroupedInputs {
  readonly ungrouped: readonly InputHandleDef[];
  readonly groups: readonly InputGroup[];
}

/** Puts a block's inputs under their headings. One that heads nothing is left out. */
export function groupInputHandleDefs(defs: RunnableBlock["inputHandleDefs"] = []): GroupedInputs {
  const ungrouped: InputHandleDef[] = [];
  const groups: InputGroup[] = [];
  for (const [index, entry] of defs.entries()) {
    if (!isHandleGroup(entry)) (groups.at(-1)?.handleDefs ?? ungrouped).push(entry);
    else if (defs[index + 1] && !isHandleGroup(defs[index + 1]!)) {
      groups.push({ group: entry.group, defaultCollapsed: entry.collapsed ?? false, handleDefs: [] });
    }
  }
  return { ungrouped, groups };
}
