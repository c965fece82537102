import type { TextSource } from "../text-source";

export default {
  "preview.table.footer": {
    en: "Total {{columns}} columns, {{rows}} rows",
    zh: "共 {{columns}} 列，{{rows}} 行",
  },
} as const satisfies TextSource;
