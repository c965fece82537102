/*
 * Labels the actions that open a scriptlet's documentation or a new tab.
 */
import type { TextSource } from "../text-source";

export default {
  "scriptlet.openDocs": { en: "View Documentation", zh: "查看文档" },
  "scriptlet.openInNewTab": { en: "Open in New Tab", zh: "在新标签页中打开" },
} as const satisfies TextSource;
