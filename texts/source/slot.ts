/*
 * Gives the subflow slot its title in both languages.
 */
import type { TextSource } from "../text-source";

export default {
  "slot.title": { en: "Subflow Slot", zh: "子流插槽" },
} as const satisfies TextSource;
