import type { TextSource } from "../text-source";

export default {
  "topbar.run": { en: "Run", zh: "运行" },
  "topbar.running": { en: "Running...", zh: "运行中..." },
} as const satisfies TextSource;
