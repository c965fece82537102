import type { TextSource } from "../text-source";

export default {
  "blockType.title": { en: "Block type", zh: "区块类型" },
  "blockType.task": { en: "Task Block", zh: "任务区块" },
  "blockType.subflow": { en: "Subflow Block", zh: "子流区块" },
  "blockType.comment": { en: "Comment", zh: "注释" },
  "blockType.condition": { en: "Condition", zh: "条件" },
  "blockType.slot": { en: "Subflow Slot", zh: "子流插槽" },
  "blockType.value": { en: "Value", zh: "值" },
} as const satisfies TextSource;
