/*
 * Words the dependency list in English and Chinese: its title and search hint, and the actions on
 * a dependency. "Installed" names a state, while "Install" beside it names an action.
 */
import type { TextSource } from "../text-source";

export default {
  "dependencyPanel.title": { en: "Code Dependencies", zh: "代码依赖" },
  "dependencyPanel.install": { en: "Install", zh: "安装" },
  "dependencyPanel.installed": { en: "Installed", zh: "已安装" },
  "dependencyPanel.remove": { en: "Remove", zh: "移除" },
  "dependencyPanel.searchPlaceholder": { en: "Search dependencies", zh: "搜索依赖" },
  "dependencyPanel.openTerminal": { en: "Open Terminal", zh: "打开终端" },
  "dependencyPanel.copy": { en: "Copy", zh: "复制" },
} as const satisfies TextSource;
