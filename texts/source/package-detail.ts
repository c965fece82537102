/*
 * Stands in for the description of a package without one.
 */
import type { TextSource } from "../text-source";

export default {
  "packageDetail.noDescription": { en: "No description provided.", zh: "暂无描述。" },
} as const satisfies TextSource;
