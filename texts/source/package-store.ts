/*
 * Words the browsing of packages in English and Chinese: searching, choosing one, and what to say
 * when nothing is found or loading fails.
 */
import type { TextSource } from "../text-source";

/**
 * noPackagesFound and errorLoadingPackages must stay apart: the first is a valid empty result, the
 * second a failure, for which a retry makes sense.
 */
export default {
  "packageStore.retry": { en: "Retry", zh: "重试" },
  "packageStore.noPackagesFound": { en: "No packages found", zh: "未找到工具包" },
  "packageStore.search": { en: "Search", zh: "搜索" },
  "packageStore.pickToRead": { en: "Choose a package to read about it", zh: "选择一个工具包查看介绍" },
  "packageStore.selectPkg": { en: "Select this ToolPack", zh: "选择此工具包" },
  "packageStore.noBlocksInPackage": { en: "No shared blocks in this package", zh: "此工具包没有共享区块" },
  "packageStore.errorLoadingPackages": { en: "Error loading packages.", zh: "工具包加载失败" },
  "packageStore.errorLoadingBlock": {
    en: "Error loading block {{blockName}}: {{errorMessage}}",
    zh: "无法加载区块 {{blockName}}：{{errorMessage}}",
  },
  "packageStore.noPackageInfo": { en: "No package information", zh: "暂无工具包信息" },
} as const satisfies TextSource;
