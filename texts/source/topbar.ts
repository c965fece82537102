import type { TextSource } from "../text-source";

export default {
  "topbar.run": { en: "Run", zh: "运行" },
  "topbar.rerun": { en: "Run again", zh: "重新运行" },
  "topbar.running": { en: "Running...", zh: "运行中..." },
  "topbar.loading": { en: "Loading...", zh: "加载中..." },
} as const satisfies TextSource;
