/*
 * Holds the name under which comments appear as a type of Block.
 */
import type { TextSource } from "../text-source";

export default {
  "blockType.comment": { en: "Comment", zh: "注释" },
} as const satisfies TextSource;
