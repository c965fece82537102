import type { TextSource } from "../../text-source";

/** The desktop's sign-in page, while the browser does the signing in. */
export default {
  continueInBrowser: {
    en: "Continue in browser. No tab opened?",
    zh: "请在浏览器中继续。未打开页面？",
  },
  goBackAndTry: { en: "Go back and try", zh: "返回重试" },
  authFailed: { en: "Authentication failed. Please try again.", zh: "认证失败，请重试。" },
} as const satisfies TextSource;
