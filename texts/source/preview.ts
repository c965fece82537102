/*
 * Explains in English and Chinese why a preview is missing or reduced, and words the paging and
 * totals of a table.
 */
import type { TextSource } from "../text-source";

/**
 * plain differs from too-long: the content is still shown, only without formatting. In a table of
 * 300 columns cut to 100, the footer takes 300 as {{columns}}, and first-columns takes 100 as
 * {{count}}.
 */
export default {
  "preview.too-long": { en: "This file is too long to be shown here.", zh: "文件太大，无法在此显示。" },
  "preview.picture-too-large": {
    en: "This picture is too large to be shown here.",
    zh: "图片太大，无法在此显示。",
  },
  "preview.chart-too-large": {
    en: "This chart has too many parts to be shown here.",
    zh: "图表内容过多，无法在此显示。",
  },
  "preview.table.footer": {
    en: "Total {{columns}} columns, {{rows}} rows",
    zh: "共 {{columns}} 列，{{rows}} 行",
  },
  "preview.failed": { en: "This part can't be shown.", zh: "这部分内容无法显示。" },
  "preview.plain": {
    en: "This is too long to be shown with its formatting. Here it stands as plain text.",
    zh: "这部分内容太长，无法按格式显示，以下为纯文本。",
  },
  "preview.table.first-columns": {
    en: "The first {{count}} columns are shown.",
    zh: "仅显示前 {{count}} 列。",
  },
  "preview.table.previous": { en: "Previous page", zh: "上一页" },
  "preview.table.next": { en: "Next page", zh: "下一页" },
} as const satisfies TextSource;
