import type { TextSource } from "../text-source";

export default {
  "packages_panel.all": { en: "All", zh: "全部" },
  "packages_panel.zv_workspace": { en: "Workspace", zh: "工作区" },
  "packages_panel.zv_store": { en: "Store", zh: "商店" },
  "packages_panel.install": { en: "Install", zh: "安装" },
  "packages_panel.delete": { en: "Delete", zh: "删除" },
  "packages_panel.no-data": { en: "No data", zh: "暂无数据" },
  "packages_panel.all_blocks.title": { en: "All Blocks", zh: "全部区块" },
  "packages_panel.all_blocks.description": {
    en: "Blocks of every installed Toolpack",
    zh: "所有已安装工具包中的区块",
  },
  "packages_panel.zv_workspace_blocks.title": { en: "Workspace Blocks", zh: "工作区的区块" },
  "packages_panel.zv_workspace_blocks.description": {
    en: "Shared blocks of this workspace",
    zh: "当前工作区中的共享区块",
  },
  "packages_panel.extra_blocks.title": { en: "More Blocks", zh: "更多区块" },
  "packages_panel.block_doc.loading": { en: "Loading documentation...", zh: "正在加载文档..." },
  "packages_panel.block_doc.load_success": { en: "Documentation loaded", zh: "文档已加载" },
  "packages_panel.block_doc.load_failed": { en: "Could not load the documentation", zh: "文档加载失败" },
  "packagesPanel.removePackageTitle": { en: "Remove Toolpack", zh: "移除工具包" },
  "packagesPanel.remove": { en: "Remove", zh: "移除" },
  "packagesPanel.cancel": { en: "Cancel", zh: "取消" },
  "packagesPanel.upgradeWorkspacePackageTitle": { en: "Switch Version", zh: "切换版本" },
  "packagesPanel.upgradeWorkspacePackageConfirm": {
    en: "Switch {{name}} from version {{currentVersion}} to {{targetVersion}}?",
    zh: "确定要将 {{name}} 从版本 {{currentVersion}} 切换到 {{targetVersion}} 吗？",
  },
  "packagesPanel.removePackageTips": {
    en: "Remove {{name}} {{version}} from the workspace?",
    zh: "确定要从工作区移除 {{name}} {{version}} 吗？",
  },
  "packagesPanel.packageRemoveTips": {
    en: "Remove {{name}} from the workspace?",
    zh: "确定要从工作区移除 {{name}} 吗？",
  },
} as const satisfies TextSource;
