// Canvas, node views and keyboard find each other's elements by these names.

export const designerClasses = {
  root: "zv-designer-root",
  canvas: "zv-designer",
  /** A node is dragged by such an element only. */
  nodeDragHandle: "zv-designer-node-handle",
  handleRow: "zv-designer-handle-row",
  /** A row whose nested rows show. */
  expandedHandleRow: "zv-designer-handle-row-expanded",
  /** Nodes that are seen from far away, and from very far away. */
  miniMap1: "zv-designer-node-minimap1",
  miniMap2: "zv-designer-node-minimap2",
  quickPickPanel: "zv-designer-quick-pick-panel",
  translateButton: "zv-designer-translate-btn",
  /** A slot that a slotflow fills. */
  filledSlot: "zv-slot-slotflow",
  /** Carries variables of the style sheet, and no box. */
  variables: "designer-css-wrapper",
  /** Inside, the canvas leaves the pointer, the wheel, or the Delete key and the space bar alone. */
  noDrag: "nodrag",
  noWheel: "nowheel",
  noKey: "nokey",
} as const;

export const designerAttributes = {
  /** On a section: its type. */
  section: "data-section",
  /** On the grip of a row: its `HandleIndexId`. */
  handle: "data-handle",
  /** On a row: how deep it is nested. */
  level: "data-level",
  slotNodeId: "data-slot-node-id",
  /** "true" on the hint of an empty section. */
  dropOrClick: "data-drop-or-click",
} as const;
