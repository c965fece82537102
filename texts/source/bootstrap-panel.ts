/*
 * Names the steps of preparing a project: downloading the dependencies, creating their environment
 * layers and running the bootstrap script. None of these texts takes an argument.
 */
import type { TextSource } from "../text-source";

export default {
  "bootstrapPanel.title": { en: "Preparing the project", zh: "正在准备项目" },
  "bootstrapPanel.downloadDependencies": { en: "Download dependencies", zh: "下载依赖" },
  "bootstrapPanel.installDependenciesLayer": {
    en: "Create the environment layers of the dependencies",
    zh: "创建依赖的环境层",
  },
  "bootstrapPanel.executeWorkspaceBootstrap": { en: "Run the bootstrap script", zh: "运行初始化脚本" },
} as const satisfies TextSource;
