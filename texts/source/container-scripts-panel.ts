/*
 * Holds the wording about the install script of a container: when it runs, that it has not run
 * yet, and its last run.
 */
import type { TextSource } from "../text-source";

/**
 * The last run is told by two separate texts, one taking {{user}} and one taking {{time}}, so
 * either can be shown without the other.
 */
export default {
  "containerScriptsPanel.tips": {
    en: "The install script runs when the container is created.",
    zh: "创建容器时会运行安装脚本。",
  },
  "containerScriptsPanel.title": { en: "Install Script", zh: "安装脚本" },
  "containerScriptsPanel.empty": { en: "The install script has not run yet", zh: "安装脚本尚未运行" },
  "containerScriptsPanel.lastRunBy": { en: "Last run by {{user}}", zh: "上次运行者：{{user}}" },
  "containerScriptsPanel.lastRunAt": { en: "Last run at {{time}}", zh: "上次运行时间：{{time}}" },
} as const satisfies TextSource;
