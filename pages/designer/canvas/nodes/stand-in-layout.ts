import { derive } from "#/base/cell";
import { equalData } from "#/base/equality";
import { oncePerObject } from "#/base/once-per-object";
import { toCanvasHandleId } from "#/pages/designer/core/canvas-ids";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { firstRows } from "#/pages/designer/core/first-rows";
import { connectedHandles } from "#/pages/designer/core/sections/handle-section-source";
import { mostValueRows, valueRows } from "#/pages/designer/core/value-rows";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import { findHandle, handleNamesOf } from "#/pages/flow/model/handle-defs";
import type { NodeMeta } from "#/pages/flow/model/package/node-meta";

interface StandInDot {
  readonly id: string;
  readonly type: "input" | "output";
  readonly top: number;
}

interface StandInLayout {
  /** Those below the handles included. */
  readonly rows: number;
  readonly height: number;
  readonly dots: readonly StandInDot[];
}

/** In pixels, as the sections of handles have them. */
const headHeight = 35;
const rowHeight = 24;
/** Above the first row of a section, and below the last one. */
const [above, below] = [54, 8];

/** How tall the sections of a node will be whose block is on its way: as tall as the handles make them that it uses. */
export function comingHeight({ manifest }: Pick<NodeMeta, "manifest">, outputs: number): number {
  const inputs = firstRows(manifest.$.inputs_from.peek() ?? []).length;
  return [inputs, Math.max(1, outputs)]
    .filter((rows) => rows > 0)
    .reduce((height, rows) => height + above + rows * rowHeight + below, 0);
}

/** How tall a node will be, and where its handles, before its sections are drawn. Reads cells. */
export const standInLayout = (meta: Pick<NodeMeta, "$">): StandInLayout => layoutOf(meta).value;

/** How many rows some nodes have. Reads cells. */
export function rowsOf(nodes: DesignerStore["nodes"]): number {
  return [...nodes.values()].reduce((rows, { meta }) => rows + standInLayout(meta).rows, 0);
}

/** Many ask, and each time for all nodes. */
const layoutOf = oncePerObject((meta: Pick<NodeMeta, "$">) => derive(() => readLayout(meta), equalData));

function readLayout({ $ }: Pick<NodeMeta, "$">): StandInLayout {
  const rowsBelow = readValueRows($);
  // Values are defined as both, and given alone.
  const isValue = $.blockMeta.value?.blockType === "value";
  const inputs = isValue
    ? []
    : drawnRows($.allInputHandleNames.value, () => connectedHandles($.handleInputsFrom.value));
  const outputs = drawnRows($.allOutputHandleNames.value, () => $.connectedOutputHandles.value);
  const slots = firstRows($.slotProviders.value ?? []).map(({ slot_node_id, inputs_def = [], inputs_from }) =>
    drawnRows(handleNamesOf(inputs_def), () => connectedHandles(inputs_from)).map((name) =>
      toCanvasHandleId(name, slot_node_id),
    ),
  );
  const sections = [
    { type: "input", ids: inputs.map((name) => toCanvasHandleId(name)) },
    { type: "output", ids: outputs.map((name) => toCanvasHandleId(name)) },
    ...slots.map((ids) => ({ type: "input", ids }) as const),
  ] as const;
  // A script can get inputs and outputs at any time, so their sections are there without any.
  const ownSections = $.scriptletEntry.value === undefined ? 0 : 2;
  let [height, rows] = [headHeight, 0];
  const dots = sections.flatMap(({ type, ids }, place) => {
    if (ids.length === 0 && place >= ownSections) return [];
    const holdsValues = isValue || type === "input";
    const top = height + above;
    const former = rows;
    const own = ids.map((id) => {
      const dot = { id, type, top: top + (rows - former) * rowHeight };
      rows += 1 + ((holdsValues && rowsBelow.get(id)) || 0);
      return dot;
    });
    height = top + (rows - former) * rowHeight + below;
    return own;
  });
  return { rows, height, dots };
}

/** How many rows stand below the handles whose values have parts, by their ids. Reads cells. */
function readValueRows($: NodeMeta["$"]): ReadonlyMap<string, number> {
  const rows = new Map<string, number>();
  let room = mostValueRows;
  for (const def of $.allInputHandleDefs.value ?? []) {
    const {
      from_node,
      from_flow,
      value = (def as InputHandleDef).value,
    } = findHandle($.handleInputsFrom.value, def.handle) ?? {};
    if (from_node?.length || from_flow?.length) continue;
    const own = valueRows(def.json_schema, value, room);
    if (own === 0) continue;
    rows.set(toCanvasHandleId(def.handle), own);
    room -= own;
  }
  return rows;
}

function drawnRows(names: readonly string[], readConnected: () => readonly string[]): readonly string[] {
  let connected: ReadonlySet<string> | undefined;
  return firstRows(names, (name) => (connected ??= new Set(readConnected())).has(name));
}
