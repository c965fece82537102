/*
 * Words a chat that helps to build workflows, in English and Chinese: its connection state, the
 * hints shown while there is nothing yet, and the actions on the resulting workflow.
 */
import type { TextSource } from "../text-source";

/**
 * emptyHint speaks for a conversation not yet begun, noWorkflow for the place where the workflow
 * will appear.
 */
export default {
  "flowComposerChat.title": { en: "Workflow Assistant", zh: "工作流助手" },
  "flowComposerChat.connected": { en: "Connected", zh: "已连接" },
  "flowComposerChat.connecting": { en: "Connecting", zh: "连接中" },
  "flowComposerChat.connectionFailed": { en: "Connection failed", zh: "连接失败" },
  "flowComposerChat.emptyHint": {
    en: "Start a conversation to let AI help you build workflows",
    zh: "开始对话，让 AI 帮你搭建工作流",
  },
  "flowComposerChat.noWorkflow": {
    en: "Your workflow will appear here",
    zh: "工作流会显示在这里",
  },
  "flowComposerChat.placeholder": {
    en: "Describe the workflow you want to build...",
    zh: "描述你想搭建的工作流...",
  },
  "flowComposerChat.openWorkflow": { en: "Open Workflow", zh: "打开工作流" },
  "flowComposerChat.viewWorkflow": { en: "View Workflow", zh: "查看工作流" },
  "flowComposerChat.exportWorkflow": { en: "Export Workflow", zh: "导出工作流" },
  "flowComposerChat.backToChat": { en: "Back to chat", zh: "返回聊天" },
} as const satisfies TextSource;
