/*
 * Holds the title of the console.
 */
import type { TextSource } from "../text-source";

export default {
  "console.title": { en: "Console", zh: "控制台" },
} as const satisfies TextSource;
