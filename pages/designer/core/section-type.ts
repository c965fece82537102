/** The sections of which a node consists. */
export type SectionType =
  | "inputs"
  | "outputs"
  | "value"
  | "preview"
  | "customRender"
  | "scriptlet"
  | "inputHandle"
  | "subflowInput"
  | "subflowOutput"
  | "subflowSlots"
  | "conditions";

/** Their handles sit on the node's left side. */
export const leftSideSectionTypes: readonly SectionType[] = ["inputs", "subflowOutput"];
export const rightSideSectionTypes: readonly SectionType[] = [
  "outputs",
  "value",
  "subflowInput",
  "conditions",
];
/** A row that is dropped here becomes the target of the new connection. */
export const receivingSectionTypes: readonly SectionType[] = ["inputs", "subflowOutput", "subflowSlots"];
