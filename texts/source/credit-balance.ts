/*
 * Holds the explanation of what credits are good for, and the message for a balance that could not
 * be refreshed.
 */
import type { TextSource } from "../text-source";

export default {
  "creditBalance.description": {
    en: "Credits can be used for chat and image generation.",
    zh: "额度可用于聊天和生图。",
  },
  "creditBalance.refreshFailed": { en: "Could not refresh your credits", zh: "额度刷新失败" },
} as const satisfies TextSource;
