/*
 * Holds the wording for a run of the bootstrap script: starting it, quitting while it runs, and
 * its three outcomes, completed, failed or cancelled.
 */
import type { TextSource } from "../text-source";

/**
 * Of the outcomes only the failure takes an argument: code 1 reads "Bootstrap script failed with
 * code 1". The last text asks for another run after the script has changed.
 */
export default {
  "containerScriptsService.execute": { en: "Run bootstrap script", zh: "运行初始化脚本" },
  "containerScriptsService.quitConfirm": {
    en: "The bootstrap script is still running. Quit anyway?",
    zh: "初始化脚本仍在运行，确定要退出吗？",
  },
  "containerScriptsService.executeSuccess": { en: "Bootstrap script completed", zh: "初始化脚本运行完成" },
  "containerScriptsService.executeError": {
    en: "Bootstrap script failed with code {{code}}",
    zh: "初始化脚本运行失败，错误码 {{code}}",
  },
  "containerScriptsService.executeCancelled": { en: "Bootstrap script cancelled", zh: "初始化脚本已取消" },
  "containerScriptsService.bootstrapRerunTips": {
    en: "The bootstrap script has changed. Run it again to apply the changes.",
    zh: "初始化脚本已更改，重新运行后生效。",
  },
} as const satisfies TextSource;
