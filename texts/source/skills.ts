/*
 * Gives the skills view its title in both languages.
 */
import type { TextSource } from "../text-source";

export default {
  "skills.title": { en: "Skills", zh: "技能" },
} as const satisfies TextSource;
