import { type ErrorPayload, parseErrorPayload } from "./error-payload";

const codes: ReadonlySet<string | undefined> = new Set([
  "CHAT_COMPLETION_PAYMENT_REQUIRED",
  "INSUFFICIENT_BALANCE",
  "INSUFFICIENT_CREDITS",
  "PAYMENT_REQUIRED",
  "insufficient_balance",
  "insufficient_credits",
  "payment_required",
]);

const phrases = [
  "payment required",
  "insufficient balance",
  "insufficient credits",
  "余额不足",
  "code 402",
  "http 402",
];

/** What a failure of any origin tells, when it means that the account has run out of credits; otherwise nothing. */
export function detectPaymentRequired(value: unknown): ErrorPayload | undefined {
  const payload = parseErrorPayload(value);
  if (!payload) return undefined;
  const message = payload.message.toLowerCase();
  const required =
    payload.status === 402 || codes.has(payload.code) || phrases.some((phrase) => message.includes(phrase));
  return required ? payload : undefined;
}
