/*
 * Tells the user in both languages that the runtime environment is being prepared or is not ready
 * yet.
 */
import type { TextSource } from "../text-source";

export default {
  "environmentService.notification": {
    en: "Preparing the runtime environment. This may take a few minutes.",
    zh: "正在准备运行环境，可能需要几分钟。",
  },
  "environmentService.notReadyTitle": {
    en: "The runtime environment is not ready yet",
    zh: "运行环境尚未就绪",
  },
} as const satisfies TextSource;
