import { namesWhatIsUsers } from "#/pages/client/names-what-is-users";
import { isNoFileYet } from "#/pages/client/workspace-paths";
import { type InputHandleDef, isHandleGroup } from "#/pages/flow/model/handle-definition";
import { isPlaceForResults } from "#/pages/flow/workspace/registry/offered-input";
import { type InputValues, isFilled, type RunnableBlock, valueOf } from "./input-values";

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
 * user, nor over a place for what the block makes: a run would hand over, or write over, what they don't see. The inputs begin
 * with `initialValues`, or else with what the block proposes.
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
      if (group?.defaultCollapsed && mayTouchWhatIsUsers({ ...entry, value })) group.defaultCollapsed = false;
    } else if (defs[index + 1] && !isHandleGroup(defs[index + 1]!)) {
      groups.push({ group: entry.group, defaultCollapsed: entry.collapsed ?? false, handleDefs: [] });
    }
  }
  return { ungrouped, groups };
}

function mayTouchWhatIsUsers(def: InputHandleDef): boolean {
  const { value, json_schema } = def;
  if (isFilled(value) && isPlaceForResults(def)) return true;
  return namesWhatIsUsers(json_schema) || (!isNoFileYet(value) && namesWhatIsUsers(value));
}
