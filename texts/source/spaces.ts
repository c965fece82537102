/*
 * Gives the spaces view its title in both languages.
 */
import type { TextSource } from "../text-source";

export default {
  "spaces.title": { en: "Spaces", zh: "空间" },
} as const satisfies TextSource;
