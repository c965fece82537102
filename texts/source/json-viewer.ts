/*
 * Labels secret, binary and variable values in both languages, along with the item count and the
 * action that reveals something in the system's folders.
 */
import type { TextSource } from "../text-source";

export default {
  "jsonViewer.secret": { en: "Secret", zh: "密钥" },
  "jsonViewer.bin": { en: "Binary", zh: "二进制" },
  "jsonViewer.var": { en: "Variable", zh: "变量" },
  "jsonViewer.revealInOS": { en: "Reveal in OS", zh: "在系统文件夹中显示" },
  "jsonViewer.items": { en: "{{count}} items", zh: "共 {{count}} 项" },
} as const satisfies TextSource;
