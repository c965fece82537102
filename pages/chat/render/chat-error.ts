import { tryParseJson } from "#/base/json";
import { parseErrorPayload } from "#/pages/client/error-payload";
import { detectPaymentRequired } from "#/pages/client/payment-required";
import type { PageTextKey } from "#/texts/page-texts";

/** Why there is no answer, or no whole one, and what the user can do about it. */
export interface ChatErrorInfo {
  readonly kind:
    | "payment_required"
    | "timeout"
    | "content_policy"
    | "connection_interrupted"
    | "rate_limited"
    | "auth_required"
    | "permission_denied"
    | "provider_unavailable"
    | "unknown";
  readonly severity: "info" | "warning" | "destructive";
  readonly titleKey: PageTextKey;
  readonly descriptionKey: PageTextKey;
  /** What the error says itself, where nothing better is known. */
  readonly descriptionText?: string;
  readonly primaryActionKey?: PageTextKey;
  readonly secondaryActionKey?: PageTextKey;
  /** The same message may succeed when it is sent again. */
  readonly isRetryable: boolean;
  /** The whole error, for those who help. */
  readonly diagnostics: string;
}

interface ErrorRule extends Pick<ChatErrorInfo, "kind" | "severity" | "isRetryable" | "secondaryActionKey"> {
  /** Its texts have this name. */
  readonly name: TextName;
  readonly code?: string;
  /** Any of them tells of it, in whatever case. */
  readonly phrases: readonly string[];
}

/** An error with an action of its own, or "contentPolicy", which has none. */
type TextName = ActionOf<PageTextKey> | "contentPolicy";
type ActionOf<Key> = Key extends `chatError.${infer Name}.primaryAction` ? Name : never;

const copyDiagnostics = "chatError.common.copyDiagnostics";

/** The first that fits counts. */
const rules: readonly ErrorRule[] = [
  {
    kind: "payment_required",
    name: "paymentRequired",
    severity: "warning",
    secondaryActionKey: "chatError.paymentRequired.secondaryAction",
    isRetryable: false,
    code: "CHAT_COMPLETION_PAYMENT_REQUIRED",
    phrases: [],
  },
  {
    kind: "timeout",
    name: "timeout",
    severity: "warning",
    isRetryable: true,
    code: "CHAT_COMPLETION_TIMEOUT",
    phrases: ["request timeout", "timed out", "timeout"],
  },
  {
    kind: "content_policy",
    name: "contentPolicy",
    severity: "warning",
    secondaryActionKey: copyDiagnostics,
    isRetryable: false,
    phrases: ["datainspectionfailed", "inappropriate content"],
  },
  {
    kind: "connection_interrupted",
    name: "interrupted",
    severity: "warning",
    secondaryActionKey: copyDiagnostics,
    isRetryable: true,
    code: "CHAT_COMPLETION_INTERRUPTED",
    phrases: ["connection interrupted", "websocket reconnection failed", "websocket connection failed"],
  },
  {
    kind: "rate_limited",
    name: "rateLimited",
    severity: "warning",
    isRetryable: true,
    phrases: ["rate limit", "too many requests", "code 429", "http 429"],
  },
  {
    kind: "auth_required",
    name: "authRequired",
    severity: "info",
    isRetryable: false,
    phrases: ["unauthorized", "sign in", "login required", "code 401", "http 401"],
  },
  {
    kind: "permission_denied",
    name: "permissionDenied",
    severity: "destructive",
    secondaryActionKey: "chatError.permissionDenied.secondaryAction",
    isRetryable: false,
    phrases: ["permission denied", "forbidden", "access denied", "code 403", "http 403"],
  },
  {
    kind: "provider_unavailable",
    name: "providerUnavailable",
    severity: "warning",
    secondaryActionKey: copyDiagnostics,
    isRetryable: true,
    phrases: ["service unavailable", "bad gateway", "gateway timeout", "code 500", "http 500"],
  },
];

const unknownError: ErrorRule = {
  kind: "unknown",
  name: "failed",
  severity: "destructive",
  secondaryActionKey: copyDiagnostics,
  isRetryable: true,
  phrases: [],
};

/** Explains the error that a reply has ended with. */
export function classifyChatError(errorText: string): ChatErrorInfo {
  const diagnostics = errorText.trim();
  const [, code, message] = /^(?:([A-Z_]+):\s*)?(.*)$/s.exec(diagnostics) ?? [];
  const text = diagnostics.toLowerCase();
  const needsPayment = detectPaymentRequired(diagnostics) !== undefined;
  const { name, kind, severity, secondaryActionKey, isRetryable } =
    rules.find(
      (rule) =>
        (rule.code !== undefined && rule.code === code) ||
        (rule.kind === "payment_required" && needsPayment) ||
        rule.phrases.some((phrase) => text.includes(phrase)),
    ) ?? unknownError;
  return {
    kind,
    severity,
    titleKey: `chatError.${name}.title`,
    descriptionKey: `chatError.${name}.description`,
    descriptionText: kind === "unknown" ? wordsForPeople(message) : undefined,
    primaryActionKey: name === "contentPolicy" ? undefined : `chatError.${name}.primaryAction`,
    secondaryActionKey,
    isRetryable,
    diagnostics,
  };
}

/** What an error says without the protocol's own words around it; nothing when it says nothing else. */
function wordsForPeople(message = ""): string | undefined {
  const text = message.replace(
    /^(?:(?:JSON-RPC Error -?\d+|Request failed with status \d+|\w*Error):\s*)+/,
    "",
  );
  const data = text.search(/[{[]/);
  // What comes after words is for the diagnostics.
  if (data > 0 && tryParseJson(text.slice(data))) return text.slice(0, data).replace(/(?<![\s:])[\s:]+$/, "");
  const words = data === 0 ? parseErrorPayload(text)?.message : text;
  // Markup is a whole page: what stands before a service answers so when that is gone.
  return words && !/^([{[]|<[a-z!])/i.test(words) ? words : undefined;
}
