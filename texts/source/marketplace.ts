/*
 * Gives the marketplace its title in English and Chinese.
 */
import type { TextSource } from "../text-source";

export default {
  "marketplace.title": { en: "Marketplace", zh: "市场" },
} as const satisfies TextSource;
