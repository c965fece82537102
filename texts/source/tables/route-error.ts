import type { TextSource } from "../../text-source";

/** A page that failed. */
export default {
  heading: { en: "Something went wrong:", zh: "出错了：" },
  refreshPage: { en: "Refresh page", zh: "刷新页面" },
} as const satisfies TextSource;
