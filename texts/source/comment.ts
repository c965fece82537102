/*
 * Holds the label for editing a comment as Markdown.
 */
import type { TextSource } from "../text-source";

export default {
  "comment.editWithMarkdown": { en: "Edit with Markdown", zh: "用 Markdown 编辑" },
} as const satisfies TextSource;
