import type { TextSource } from "../../text-source";

export default {
  tooltip: { en: "ZAVIK AI", zh: "Zavik AI" },
  open: { en: "Open ZAVIK AI", zh: "打开Zavik AI" },
  exit: { en: "Exit", zh: "退出" },
} as const satisfies TextSource;
