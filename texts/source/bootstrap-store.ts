/*
 * Holds the retry label and the failure message for preparing a project; the message ends with the
 * {{error}} it is given.
 */
import type { TextSource } from "../text-source";

export default {
  "bootstrapStore.retry": { en: "Retry", zh: "重试" },
  "bootstrapStore.bootstrapFailed": {
    en: "Could not prepare the project: {{error}}",
    zh: "项目准备失败：{{error}}",
  },
} as const satisfies TextSource;
