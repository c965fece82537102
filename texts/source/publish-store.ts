/*
 * Gives the heading for the public shared blocks.
 */
import type { TextSource } from "../text-source";

export default {
  "publishStore.sharedBlocks": { en: "Public Shared Blocks", zh: "公开的共享区块" },
} as const satisfies TextSource;
