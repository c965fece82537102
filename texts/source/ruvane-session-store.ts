/*
 * Warns in both languages that workflows may fail while the container is being set up.
 */
import type { TextSource } from "../text-source";

export default {
  "ruvaneSessionStore.warn": {
    en: "The container is still being set up. Workflows may fail until it is ready.",
    zh: "容器仍在初始化，就绪前工作流可能运行失败。",
  },
} as const satisfies TextSource;
