import type { TextSource } from "../../text-source";

/** What the host says when the program can't open its window. */
export default {
  title: { en: "ZAVIK AI can’t start", zh: "ZAVIK AI 无法启动" },
  missingSettings: {
    en: "This copy of the program is incomplete. Please install the newest version.\n\nMissing in deployment.json: {{names}}",
    zh: "此程序不完整，请安装最新版本。\n\ndeployment.json 中缺少：{{names}}",
  },
} as const satisfies TextSource;
