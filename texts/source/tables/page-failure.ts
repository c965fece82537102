import type { TextSource } from "../../text-source";

/** What the host says for a page that can't speak any more. */
export default {
  crashed: { en: "The page has stopped working.", zh: "页面已停止运行。" },
  unresponsive: { en: "The page isn’t responding.", zh: "页面没有响应。" },
  reload: { en: "Reload", zh: "重新加载" },
  notNow: { en: "Not Now", zh: "暂不" },
  wait: { en: "Wait", zh: "等待" },
} as const satisfies TextSource;
