/*
 * Holds the title for cloud spaces.
 */
import type { TextSource } from "../text-source";

export default {
  "cloudSpaces.title": { en: "Cloud Spaces", zh: "云空间" },
} as const satisfies TextSource;
