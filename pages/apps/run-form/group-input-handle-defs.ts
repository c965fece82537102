import { namesWhatIsUsers } from "#/pages/client/names-what-is-users";
import { type InputHandleDef, isHandleGroup } from "#/pages/flow/model/handle-definition";
import type { RunnableBlock } from "./input-values";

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
 * user: a run would hand over, or write over, what they don't see.
 */
export function groupInputHandleDefs(defs: RunnableBlock["inputHandleDefs"] = []): GroupedInputs {
  const ungrouped: InputHandleDef[] = [];
  const groups: InputGroup[] = [];
  for (const [index, entry] of defs.entries()) {
    if (!isHandleGroup(entry)) {
      const group = groups.at(-1);
      (group?.handleDefs ?? ungrouped).push(entry);
      const { value, json_schema } = entry as InputHandleDef;
      if (group?.defaultCollapsed && namesWhatIsUsers([value, json_schema])) group.defaultCollapsed = false;
    } else if (defs[index + 1] && !isHandleGroup(defs[index + 1]!)) {
      groups.push({ group: entry.group, defaultCollapsed: entry.collapsed ?? false, handleDefs: [] });
    }
  }
  return { ungrouped, groups };
}
