/*
 * Gives the title for a connection that can't be made.
 */
import type { TextSource } from "../text-source";

export default {
  "jol.cannotConnect.title": { en: "Cannot connect", zh: "无法连接" },
} as const satisfies TextSource;
