import { derive, type Readable } from "#/base/cell";
import { oncePerObject } from "#/base/once-per-object";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { designerClasses } from "#/pages/designer/core/page-markers";

/** How much of a node people can make out: all of it, its rows as lines, or no more than its shape. */
export type DetailLevel = "full" | "rows" | "shape";

/** By what the style sheets know a level. */
export const detailClasses: Readonly<Record<DetailLevel, string | undefined>> = {
  full: undefined,
  rows: designerClasses.miniMap1,
  shape: `${designerClasses.miniMap1} ${designerClasses.miniMap2}`,
};

interface ZoomLook {
  readonly zoom$: Readable<number>;
  readonly detail$: Readable<DetailLevel>;
  /** How much larger than the node its labels are drawn, so that they can be read from far away. */
  readonly labelScale$: Readable<number>;
  /** How many pixels of a node make one of the screen. */
  readonly pixel$: Readable<number>;
  /** How high the titles of nodes are drawn, in pixels of the node. */
  readonly titleSize$: Readable<number>;
}

/** What the zoom of a canvas means for its nodes. */
export const zoomLook = ({ view }: Pick<DesignerStore, "view">): ZoomLook => lookOf(view);

/** All but the zoom itself changes in steps, since every node follows it. */
const lookOf = oncePerObject(({ viewport$ }: DesignerStore["view"]): ZoomLook => {
  const zoom$ = derive(() => viewport$.value?.zoom ?? 1);
  return {
    zoom$,
    detail$: derive(() => detailAt(zoom$.value)),
    labelScale$: derive(() => labelScaleAt(zoom$.value)),
    pixel$: derive(() => pixelAt(zoom$.value)),
    titleSize$: derive(() => titleSizeAt(zoom$.value)),
  };
});

export function detailAt(zoom: number): DetailLevel {
  if (zoom >= 0.4) return "full";
  return zoom >= 0.2 ? "rows" : "shape";
}

/** In doubles, at the zooms where the detail changes, too: every step styles all nodes anew. */
function pixelAt(zoom: number): number {
  return Math.max(1, 2 ** Math.ceil(Math.log2(0.8 / zoom)));
}

/** Between 1 at the zoom of 1 and 60 / 13 at that of 0.2, in quarters. */
function labelScaleAt(zoom: number): number {
  const distance = (1 / zoom - 1) / 4;
  return Math.max(1, Math.round((1 + distance * (60 / 13 - 1)) * 4) / 4);
}

/** So that they are 11 pixels high on the screen, or a tenth more: each size lays out all titles anew. */
function titleSizeAt(zoom: number): number {
  const steps = Math.ceil(Math.log(11 / zoom / 13) / Math.log(1.1));
  return 13 * 1.1 ** Math.max(0, steps);
}
