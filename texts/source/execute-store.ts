/*
 * Words what the user meets around running a workflow, in English and Chinese: the question about
 * unsaved changes, the reasons a run can't start, and the question on quitting during a run.
 */
import type { TextSource } from "../text-source";

/**
 * The node and connection errors ask for a fix before running, but bootstrapErrorWarning only
 * warns of a run that may fail. In getConsoleTokenError the cause follows a colon, so {{error}}
 * should read well at the end of a sentence.
 */
export default {
  "executeStore.saveAndExecute": { en: "Save and run", zh: "保存并运行" },
  "executeStore.saveOnly": { en: "Save only", zh: "仅保存" },
  "executeStore.saveConfirm": { en: "Save your changes before running?", zh: "运行前要保存更改吗？" },
  "executeStore.quitConfirm": {
    en: "A workflow is still running. Quit anyway?",
    zh: "工作流仍在运行，确定要退出吗？",
  },
  "executeStore.noNodeSelected": { en: "No node selected", zh: "未选择节点" },
  "executeStore.hasNodeError": {
    en: "Some nodes have errors. Fix them before running.",
    zh: "部分节点有错误，请先修正再运行。",
  },
  "executeStore.hasEdgeError": {
    en: "Some connections have errors. Fix them before running.",
    zh: "部分连线有错误，请先修正再运行。",
  },
  "executeStore.cannotReadFlow": { en: "Could not read the workflow file", zh: "无法读取工作流文件" },
  "executeStore.noConsoleToken": { en: "Sign in to run workflows", zh: "请先登录再运行工作流" },
  "executeStore.getConsoleTokenError": {
    en: "Could not get an access token: {{error}}",
    zh: "获取访问令牌失败：{{error}}",
  },
  "executeStore.bootstrapErrorWarning": {
    en: "The bootstrap script failed, so this run may fail too.",
    zh: "初始化脚本运行失败，本次运行也可能出错。",
  },
} as const satisfies TextSource;
