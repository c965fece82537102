import type { TextSource } from "../../text-source";

/** The menu over an editable element. */
export default {
  undo: { en: "Undo", zh: "撤销" },
  redo: { en: "Redo", zh: "重做" },
  cut: { en: "Cut", zh: "剪切" },
  copy: { en: "Copy", zh: "复制" },
  paste: { en: "Paste", zh: "粘贴" },
  delete: { en: "Delete", zh: "删除" },
  selectAll: { en: "Select All", zh: "全选" },
} as const satisfies TextSource;
