/*
 * Holds the title and description of the Blocks that come with the app.
 */
import type { TextSource } from "../text-source";

export default {
  "builtin.title": { en: "System Blocks", zh: "系统区块" },
  "builtin.description": { en: "Blocks that come with the app", zh: "应用自带的区块" },
} as const satisfies TextSource;
