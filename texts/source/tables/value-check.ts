import type { TextSource } from "../../text-source";

/** Why a value doesn't fit the input it is meant for. */
export default {
  typeMismatch: {
    en: "Expected type {{expected}}, but got {{actual}}",
    zh: "期望类型为 {{expected}}，实际为 {{actual}}",
  },
  any: { en: "any", zh: "任意类型" },
  undefined: { en: "undefined", zh: "未定义" },
} as const satisfies TextSource;
