/*
 * Gives the data view its title and its no-data text in both languages.
 */
import type { TextSource } from "../text-source";

export default {
  "dataViewer.title": { en: "Data", zh: "数据" },
  "dataViewer.empty": { en: "No data", zh: "暂无数据" },
} as const satisfies TextSource;
