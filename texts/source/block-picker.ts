/*
 * Holds the label for choosing a Block.
 */
import type { TextSource } from "../text-source";

export default {
  "blockPicker.selectBlock": { en: "Choose this Block", zh: "选择此区块" },
} as const satisfies TextSource;
