/*
 * Explains in English and Chinese why a connection between two nodes is not accepted: a broken
 * node at one end, or values that don't fit each other.
 */
import type { TextSource } from "../text-source";

/**
 * The nullable text covers one direction, a nullable upstream feeding a downstream that takes no
 * null. The variable text likewise speaks of a variable upstream.
 */
export default {
  "edgeError.errorNode": { en: "Connected to a broken node", zh: "连接了异常节点" },
  "edgeError.diffKind": { en: "Handle kind does not match", zh: "端口的自定义类型不匹配" },
  "edgeError.varDiffPkg": { en: "Variables from different packages", zh: "变量来自不同的工具包" },
  "edgeError.varDiffExecutor": {
    en: "Variables from different runtime environments",
    zh: "变量来自不同的运行环境",
  },
  "edgeError.varDiffType": {
    en: "Upstream is variable, downstream must also be variable",
    zh: "上游为变量时，下游也必须为变量",
  },
  "edgeError.binDiffType": { en: "Binary data not compatible", zh: "二进制数据不兼容" },
  "edgeError.nullable": {
    en: "Upstream is nullable, downstream is not nullable",
    zh: "上游可为空，但下游不可为空",
  },
} as const satisfies TextSource;
