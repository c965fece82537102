/*
 * Gives the package API view its title in both languages.
 */
import type { TextSource } from "../text-source";

export default {
  "packageAPI.title": { en: "Package API", zh: "工具包 API" },
} as const satisfies TextSource;
