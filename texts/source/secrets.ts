/*
 * Labels the actions on a secret: deleting, viewing details and modifying.
 */
import type { TextSource } from "../text-source";

export default {
  "secrets.delete": { en: "Delete", zh: "删除" },
  "secrets.details": { en: "Details", zh: "详情" },
  "secrets.modify-secret": { en: "Modify Secret\t", zh: "修改密钥" },
} as const satisfies TextSource;
