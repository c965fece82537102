import { namesUserData } from "#/pages/client/names-user-data";
import { type InputHandleDef, isHandleGroup } from "#/pages/flow/model/handle-definition";
import { type InputValues, type RunnableBlock, valueOf } from "./input-values";

interface InputGroup {
  readonly group: string;
  defaultCollapsed: boolean;
  readonly handleDefs: InputHandleDef[];
}

interface GroupedInputs {
  readonly ungrouped: readonly InputHandleDef[];
  readonly groups: readonly InputGroup[];
}

/**
 * Puts a block's inputs under their headings. One that heads nothing is left out, and none is folded over files or secrets of the
 * user: a run would hand over, or write over, what they don't see. The inputs begin with `initialValues`, or else with what the
 * block proposes.
 */
export function groupInputHandleDefs(
  defs: RunnableBlock["inputHandleDefs"] = [],
  initialValues?: InputValues,
): GroupedInputs {
  const ungrouped: InputHandleDef[] = [];
  const groups: InputGroup[] = [];
  for (const [index, entry] of defs.entries()) {
    if (!isHandleGroup(entry)) {
      const group = groups.at(-1);
      (group?.handleDefs ?? ungrouped).push(entry);
      const value = initialValues ? valueOf(initialValues, entry.handle) : entry.value;
      if (group?.defaultCollapsed && namesUserData([value, entry.json_schema]))
        group.defaultCollapsed = false;
    } else if (defs[index + 1] && !isHandleGroup(defs[index + 1]!)) {
      groups.push({ group: entry.group, defaultCollapsed: entry.collapsed ?? false, handleDefs: [] });
    }
  }
  return { ungrouped, groups };
}
