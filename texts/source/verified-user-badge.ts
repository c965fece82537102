import type { TextSource } from "../text-source";

export default {
  "verifiedUserBadge.trusted": { en: "ZAVIK Verified User", zh: "ZAVIK 认证用户" },
  "verifiedUserBadge.official": { en: "ZAVIK Official Team Member", zh: "ZAVIK 官方团队成员" },
} as const satisfies TextSource;
