/*
 * Supplies the English and Chinese texts for naming a directory, searching, and acting on shared
 * blocks: copying, removing, and marking them private, public or long-running. The mark entries
 * come in opposite pairs, one to set a state and one to take it back.
 */
import type { TextSource } from "../text-source";

/**
 * The dir texts tell three refusals apart: a name that is banned, one with characters outside the
 * permitted set, and one already in use. By the wording of dirInvalid, "my_block-2" is fine and
 * "my block" is not, because of the space. If the naming rule changes, this text has to follow it.
 */
export default {
  "explorers.dirName": { en: "Dir name", zh: "目录名" },
  "explorers.displayTitle": { en: "Display title", zh: "显示标题" },
  "explorers.displayTitlePlaceholder": {
    en: "Please enter display title. Defaults to dir name if not provided",
    zh: "请输入显示标题，留空则使用目录名",
  },
  "explorers.typeToSearch": { en: "Type to search...", zh: "输入关键词搜索..." },
  "explorers.dirBanned": { en: "Directory name cannot be {{name}}", zh: "目录名不能为 {{name}}" },
  "explorers.dirInvalid": {
    en: "Directory name can only contain letters, numbers, underscores, and hyphens",
    zh: "目录名只能包含字母、数字、下划线和连字符",
  },
  "explorers.dirExists": { en: "Directory already exists", zh: "目录已存在" },
  "explorers.sharedBlock.title": { en: "Shared Blocks", zh: "共享区块" },
  "explorers.sharedBlock.copy": { en: "Copy Block", zh: "复制区块" },
  "explorers.sharedBlock.remove": { en: "Remove Block", zh: "删除区块" },
  "explorers.sharedBlock.removeConfirm.title": { en: "Remove Block", zh: "删除区块" },
  "explorers.sharedBlock.removeConfirm.message": {
    en: "Sure to remove {{blockName}}?",
    zh: "确定要删除 {{blockName}} 吗？",
  },
  "explorers.sharedBlock.removeConfirm.blockInFlows": {
    en: "This block is used in the following flows: {{flows}}",
    zh: "以下工作流正在使用此区块：{{flows}}",
  },
  "explorers.sharedBlock.markPrivate": { en: "Mark as private", zh: "设为私有" },
  "explorers.sharedBlock.markPublic": { en: "Mark as public", zh: "设为公开" },
  "explorers.sharedBlock.markLongRunning": { en: "Mark as long-running", zh: "标记为长时间运行" },
  "explorers.sharedBlock.markNonLongRunning": { en: "Mark as non-long-running", zh: "取消长时间运行标记" },
} as const satisfies TextSource;
