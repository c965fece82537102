import { type HandleGroup, type InputHandleDef, isHandleGroup } from "#/pages/flow/model/handle-definition";
import type { BlockInfo } from "#/pages/flow/model/package/shared-block";

/** What a block gets for a run, by the names of its inputs. */
export type InputValues = Readonly<Record<string, unknown>>;

/** The part of a block's description that its form is made from. */
export type RunnableBlock = Pick<BlockInfo, "blockName" | "inputHandleDefs">;

/** A block's inputs, without the headings between them. */
export function inputsOf({ inputHandleDefs = [] }: RunnableBlock): readonly InputHandleDef[] {
  return inputHandleDefs.filter(
    (entry: InputHandleDef | HandleGroup) => !isHandleGroup(entry),
  ) as InputHandleDef[];
}

/** Inputs may have any name, also one that every record knows. */
export function valueOf(values: InputValues, handle: string): unknown {
  return Object.hasOwn(values, handle) ? values[handle] : undefined;
}
