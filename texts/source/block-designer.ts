/*
 * Holds the message for a Block whose source file can't be found.
 */
import type { TextSource } from "../text-source";

export default {
  "blockDesigner.sourceNotFound": { en: "Block source file not found", zh: "未找到区块源文件" },
} as const satisfies TextSource;
