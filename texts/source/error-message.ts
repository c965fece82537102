import type { TextSource } from "../text-source";

export default {
  "errorMessage.paymentRequired": {
    en: "Your account balance is insufficient. Please recharge and try again.",
    zh: "当前账户余额不足，请先充值后再试。",
  },
  "errorMessage.rechargeNow": { en: "Top up now", zh: "立即充值" },
} as const satisfies TextSource;
