import type { TextSource } from "../text-source";

export default {
  "blockDesigner.sourceNotFound": { en: "Block source file not found", zh: "未找到区块源文件" },
  "blockDesigner.manifestNotFound": { en: "Block manifest file not found", zh: "未找到区块的清单文件" },
  "blockDesigner.manifestParseError": {
    en: "Could not read the block manifest file",
    zh: "无法读取区块的清单文件",
  },
} as const satisfies TextSource;
