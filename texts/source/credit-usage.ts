/*
 * Labels a credit display in English and Chinese: what is left, what is used, and the text while
 * loading.
 */
import type { TextSource } from "../text-source";

/**
 * As const keeps the keys and texts as literal types, and satisfies checks the shape without
 * widening them, which a plain type annotation would do.
 */
export default {
  "credit-usage.left": { en: "Left", zh: "剩余" },
  "credit-usage.credits": { en: "Credits", zh: "额度" },
  "credit-usage.loading": { en: "Loading...", zh: "加载中..." },
  "credit-usage.used": { en: "Used", zh: "已使用" },
} as const satisfies TextSource;
