/*
 * Holds the headings for the description of a Block, with a line for when there is no description.
 */
import type { TextSource } from "../text-source";

/**
 * Only the text about the connection takes an argument, the provider's name; the others can be
 * shown as they are.
 */
export default {
  "blockDoc.inputs": { en: "Inputs", zh: "输入" },
  "blockDoc.outputs": { en: "Outputs", zh: "输出" },
  "blockDoc.slots": { en: "Slots", zh: "插槽" },
  "blockDoc.description": { en: "Description", zh: "描述" },
  "blockDoc.noDescription": { en: "No description provided.", zh: "暂无描述。" },
  "blockDoc.manageConnector": { en: "Manage {{provider}} connection", zh: "管理 {{provider}} 连接" },
} as const satisfies TextSource;
