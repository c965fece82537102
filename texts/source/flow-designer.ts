/*
 * Reports a failed conversion to a subflow, with {{error}} as the cause.
 */
import type { TextSource } from "../text-source";

export default {
  "flowDesigner.convertToSubflowFailed": {
    en: "Convert to Subflow failed: {{error}}",
    zh: "转换为子流失败：{{error}}",
  },
} as const satisfies TextSource;
