/** What one can do with text and a selection, in the order of the menu. */
export const editActions = ["undo", "redo", "cut", "copy", "paste", "delete", "selectAll"] as const;
export type EditAction = (typeof editActions)[number];
