/*
 * Gives the title for removing a package, in both languages.
 */
import type { TextSource } from "../text-source";

export default {
  "packagesPanel.removePackageTitle": { en: "Remove Toolpack", zh: "移除工具包" },
} as const satisfies TextSource;
