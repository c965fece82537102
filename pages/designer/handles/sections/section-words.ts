import type { HandleSectionType } from "#/pages/designer/core/sections/section-rules";

const inputs = {
  icon: "i-carbon:port-input",
  title: "inputHandleEditor.title",
  add: "inputHandleEditor.addInput",
} as const;

const outputs = {
  icon: "i-carbon:port-output",
  title: "outputHandleEditor.title",
  add: "outputHandleEditor.addOutput",
} as const;

/** How each section of handles presents itself. The slots of a node have no section of their own. */
export const sectionWords = {
  inputs,
  outputs,
  value: { ...inputs, icon: "i-carbon:power", title: "valueHandleEditor.title" },
  subflowInput: inputs,
  subflowOutput: outputs,
} as const satisfies Partial<Record<HandleSectionType, unknown>>;
