/*
 * Words a dialog for picking a file or a directory, in both languages. The two cases have titles
 * of their own and share the buttons.
 */
import type { TextSource } from "../text-source";

export default {
  "storage-modal.title": { en: "Select File", zh: "选择文件" },
  "storage-modal.titleDir": { en: "Select Directory", zh: "选择目录" },
  "storage-modal.cancel": { en: "Cancel", zh: "取消" },
  "storage-modal.select": { en: "Select", zh: "选择" },
  "storage-modal.allFiles": { en: "All files", zh: "所有文件" },
  "storage-modal.allExtensions": { en: "All extensions", zh: "所有扩展名" },
} as const satisfies TextSource;
