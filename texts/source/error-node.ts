/*
 * Reports that the YAML file of a shared block was not found.
 */
import type { TextSource } from "../text-source";

export default {
  "errorNode.blockNotFound": { en: "Shared Block yaml file not found", zh: "未找到共享区块的 YAML 文件" },
} as const satisfies TextSource;
