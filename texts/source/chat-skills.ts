/*
 * Holds the wording for the list of skill packages: its title, the empty and failed states, and
 * the visibility of a package.
 */
import type { TextSource } from "../text-source";

/**
 * These keys begin with "chat.skills.", so they share the "chat." prefix. pageSource spreads this
 * table after the one from chat.ts, so on an equal key the text from here would win.
 */
export default {
  "chat.skills.title": { en: "Skills", zh: "技能" },
  "chat.skills.empty.packages": { en: "No skill packages found", zh: "没有找到技能包" },
  "chat.skills.error.loadPackagesHint": {
    en: "Check your connection and try again",
    zh: "请检查网络连接后重试",
  },
  "chat.skills.visibility.public": { en: "Public", zh: "公开" },
  "chat.skills.visibility.private": { en: "Private", zh: "私有" },
} as const satisfies TextSource;
