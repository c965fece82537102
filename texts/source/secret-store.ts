/*
 * Reports whether refreshing the secrets worked, with {{error}} as the cause if not.
 */
import type { TextSource } from "../text-source";

export default {
  "secretStore.refreshSuccess": { en: "Secrets refreshed", zh: "密钥已刷新" },
  "secretStore.refreshFailed": { en: "Could not refresh secrets: {{error}}", zh: "密钥刷新失败：{{error}}" },
} as const satisfies TextSource;
