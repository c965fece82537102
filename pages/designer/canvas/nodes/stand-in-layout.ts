import { toCanvasHandleId } from "#/pages/designer/core/canvas-ids";
import { firstRows } from "#/pages/designer/core/first-rows";
import { connectedHandles } from "#/pages/designer/core/sections/handle-section-source";
import type { NodeMeta } from "#/pages/flow/model/package/node-meta";

interface StandInDot {
  readonly id: string;
  readonly type: "input" | "output";
  readonly top: number;
}

interface StandInLayout {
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
export function standInLayout({ $ }: Pick<NodeMeta, "$">): StandInLayout {
  const inputs = drawnRows($.allInputHandleNames.value, () => connectedHandles($.handleInputsFrom.value));
  const outputs = drawnRows($.allOutputHandleNames.value, () => $.connectedOutputHandles.value);
  const slots = firstRows($.slotProviders.value ?? []).map(({ slot_node_id, inputs_def = [], inputs_from }) =>
    drawnRows(
      inputs_def.map(({ handle }) => handle),
      () => connectedHandles(inputs_from),
    ).map((name) => toCanvasHandleId(name, slot_node_id)),
  );
  const sections = [
    { type: "input", ids: inputs.map((name) => toCanvasHandleId(name)) },
    { type: "output", ids: outputs.map((name) => toCanvasHandleId(name)) },
    ...slots.map((ids) => ({ type: "input", ids }) as const),
  ] as const;
  // A script can get inputs and outputs at any time, so their sections are there without any.
  const ownSections = $.scriptletEntry.value === undefined ? 0 : 2;
  let height = headHeight;
  const dots = sections.flatMap(({ type, ids }, place) => {
    if (ids.length === 0 && place >= ownSections) return [];
    const top = height + above;
    height = top + ids.length * rowHeight + below;
    return ids.map((id, index) => ({ id, type, top: top + index * rowHeight }));
  });
  return { height, dots };
}

function drawnRows(names: readonly string[], readConnected: () => readonly string[]): readonly string[] {
  let connected: ReadonlySet<string> | undefined;
  return firstRows(names, (name) => (connected ??= new Set(readConnected())).has(name));
}
