/*
 * Supplies the English and Chinese texts for unreadable layouts, block and manifest loading,
 * copying blocks and refused node IDs. A placeholder such as {{name}} stands in both languages, so
 * renaming it means changing both texts and whatever fills it.
 */
import type { TextSource } from "../text-source";

export default {
  "designer.layoutBroken": {
    en: "The positions and comments here couldn't be read. They have been put aside.",
    zh: "无法读取此处的布局和注释，原内容已另存。",
  },
  "designer.viewLayout": { en: "View what was there", zh: "查看原内容" },
  "designer.fetchingBlockInfo": { en: "Fetching block information...", zh: "正在获取区块信息..." },
  "designer.blockNotFound": { en: "Failed to fetch block info", zh: "获取区块信息失败" },
  "designer.manifestNotFound": { en: "Manifest file not found", zh: "未找到清单文件" },
  "designer.manifestTooLong": {
    en: "This file is too long to be opened here. You can still view it as text.",
    zh: "文件内容过多，无法在此打开，但仍可查看其文本",
  },
  "designer.viewManifest": { en: "View Manifest file", zh: "查看清单文件" },
  "designer.copySuccess": { en: "Copied {{@}} blocks", zh: "已复制 {{@}} 个区块" },
  "designer.copySuccess@1": { en: "Copied 1 block" },
  "designer.nodeIdBanned": { en: "Node ID cannot be {{name}}", zh: "节点 ID 不能为 {{name}}" },
  "designer.nodeIdInvalid": {
    en: "Node ID can only contain letters, numbers, underscores, and hyphens",
    zh: "节点 ID 只能包含字母、数字、下划线和连字符",
  },
  "designer.nodeIdExists": { en: "Node ID already exists", zh: "节点 ID 已存在" },
  "designer.sourceHidden": { en: "Source code is hidden by the author", zh: "作者已隐藏源码" },
} as const satisfies TextSource;
