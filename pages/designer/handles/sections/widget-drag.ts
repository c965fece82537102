import { oncePerObject } from "#/base/once-per-object";
import type { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { EntryDrag } from "#/pages/flow/handles/entry-drag";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import { isAdditional } from "#/pages/flow/handles/handle-source";

/** Moves the inputs with sections of their own among themselves. All these sections share it. */
export const widgetDragOf = oncePerObject(
  (inputs: HandleSectionStore) =>
    new EntryDrag<HandleRowStore>(
      {
        $: { handles: inputs.widgetHandles$ },
        onDragStart: (name) => inputs.onDragStart(name),
        moveHandle(ref, index) {
          const name = typeof ref === "object" && "handle" in ref && ref.handle;
          const moved = inputs.widgetHandles$.peek().find((row) => row.name === name);
          // They stand behind those in the list.
          const before = inputs.$.handles
            .peek()
            .filter((entry) => (typeof entry === "object" && isAdditional(entry)) === isAdditional(moved!));
          inputs.moveHandle(ref, before.length + index);
        },
      },
      isAdditional,
    ),
);
