/*
 * Says that a block can't be treated as a subflow.
 */
import type { TextSource } from "../text-source";

export default {
  "subflowDesigner.notSubflow": { en: "This block is not a subflow", zh: "此区块不是子流" },
} as const satisfies TextSource;
