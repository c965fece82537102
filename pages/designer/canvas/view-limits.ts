export const zoomLimits = { minZoom: 0.1, maxZoom: 3 };

/** Above and below, the tools lie over the canvas. */
const toolsHeight = 64;

/** New nodes have been drawn by then, and a new canvas has found its first view. */
export const drawnMs = 100;

/** How all nodes come into view. */
export const fitLook = {
  padding: { x: "7%", y: toolsHeight },
  maxZoom: 1,
  duration: 150,
  includeHiddenNodes: true, // those of a very large flow that aren't drawn
} as const;

/** The settings of a block stand open beside it. */
export const fitBlockLook = { ...fitLook, padding: { x: "4%", right: "48%", y: toolsHeight } } as const;
