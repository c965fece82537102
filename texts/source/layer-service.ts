/*
 * Follows the creation of a package's environment layer in English and Chinese, from start to
 * success or failure, and asks before quitting meanwhile. The three progress texts share
 * {{packagePath}}; only the failure also needs {{code}}.
 */
import type { TextSource } from "../text-source";

export default {
  "layerService.more": { en: "More", zh: "更多" },
  "layerService.creating": {
    en: "Creating the environment layer of {{packagePath}}...",
    zh: "正在为 {{packagePath}} 创建环境层...",
  },
  "layerService.createSuccess": {
    en: "Created the environment layer of {{packagePath}}",
    zh: "已为 {{packagePath}} 创建环境层",
  },
  "layerService.createFailed": {
    en: "Could not create the environment layer of {{packagePath}} (code {{code}})",
    zh: "{{packagePath}} 的环境层创建失败，错误码 {{code}}",
  },
  "layerService.beforeShutdown": {
    en: "An environment layer is still being created. Quit anyway?",
    zh: "仍在创建环境层，确定要退出吗？",
  },
} as const satisfies TextSource;
