import type { TextSource } from "../text-source";

export default {
  "scriptlet.openInNewTab": { en: "Open in New Tab", zh: "在新标签页中打开" },
  "scriptlet.openDocs": { en: "View Documentation", zh: "查看文档" },
  "scriptlet.attachFile": { en: "Add to Chat Context", zh: "添加到聊天上下文" },
  "scriptlet.title": { en: "Scriptlet", zh: "脚本" },
  "scriptlet.description": {
    en: "A short script written inside the workflow",
    zh: "直接写在工作流中的简短脚本",
  },
} as const satisfies TextSource;
