/*
 * Gives the list of scriptlets its title in both languages.
 */
import type { TextSource } from "../text-source";

export default {
  "scriptletBlockExplorer.title": { en: "Scriptlets", zh: "脚本" },
} as const satisfies TextSource;
