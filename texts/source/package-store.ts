import type { TextSource } from "../text-source";

export default {
  "packageStore.createLayer": { en: "Create Layer...", zh: "正在创建环境层..." },
  "packageStore.errorLoadingPackages": { en: "Error loading packages.", zh: "工具包加载失败。" },
  "packageStore.errorLoadingBlock": {
    en: "Error loading block {{blockName}}: {{errorMessage}}",
    zh: "区块 {{blockName}} 加载失败：{{errorMessage}}",
  },
  "packageStore.downloading": { en: "Getting...", zh: "获取中..." },
  "packageStore.install": { en: "Install", zh: "安装" },
  "packageStore.retry": { en: "Retry", zh: "重试" },
  "packageStore.update": { en: "Update", zh: "更新" },
  "packageStore.noPackagesFound": { en: "No packages found", zh: "未找到工具包" },
  "packageStore.search": { en: "Search", zh: "搜索" },
  "packageStore.open": { en: "Open", zh: "打开" },
  "packageStore.selectPkg": { en: "Select this ToolPack", zh: "选择此工具包" },
  "packageStore.noBlocksInPackage": { en: "No shared blocks in this package", zh: "此工具包没有共享区块" },
  "packageStore.installing": { en: "Installing...", zh: "安装中..." },
  "packageStore.installed": { en: "Installed", zh: "已安装" },
  "packageStore.unselectPkg": { en: "Unselect this Toolpack", zh: "取消选择此工具包" },
  "packageStore.noPackageInfo": { en: "No package information", zh: "暂无工具包信息" },
} as const satisfies TextSource;
