import type { TextSource } from "../text-source";

export default {
  "workspace.dependencies_update": {
    en: "Toolpack {{name}} has been updated to version {{version}}",
    zh: "工具包 {{name}} 已更新至版本 {{version}}",
  },
} as const satisfies TextSource;
