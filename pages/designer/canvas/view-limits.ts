export const zoomLimits = { minZoom: 0.1, maxZoom: 3 };

/** How all nodes come into view. */
export const fitLook = { padding: "7%", maxZoom: 1, duration: 150 } as const;

/** The settings of a block stand open beside it. */
export const fitBlockLook = { ...fitLook, padding: { x: "4%", right: "48%" } } as const;
