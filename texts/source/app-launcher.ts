/*
 * Holds the wording for handing a signed-in user over to the desktop app, from the offer to open
 * it to a failed sign-in.
 */
import type { TextSource } from "../text-source";

/**
 * "as const" keeps every wording as a literal type, placeholders included, and "satisfies" checks
 * the shape without widening it. A placeholder such as {{appName}} has to carry the same name in
 * both languages.
 */
export default {
  "appLauncher.title": { en: "Open {{appName}}", zh: "打开 {{appName}}" },
  "appLauncher.description": {
    en: "Continue in the {{appName}} desktop app.",
    zh: "在 {{appName}} 桌面端继续。",
  },
  "appLauncher.signedInAs": { en: "Signed in as {{account}}", zh: "当前账号：{{account}}" },
  "appLauncher.openApp": { en: "Open {{appName}}", zh: "打开 {{appName}}" },
  "appLauncher.opening": { en: "Opening {{appName}}...", zh: "正在打开 {{appName}}..." },
  "appLauncher.switchAccount": { en: "Switch account", zh: "切换账号" },
  "appLauncher.loadFailed": {
    en: "Could not prepare the app sign-in. Please try again.",
    zh: "暂时无法准备应用登录，请重试。",
  },
} as const satisfies TextSource;
