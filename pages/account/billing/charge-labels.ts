/*
 * Turns the codes on charges and credits into text for the reader. What isn't known falls back to
 * its own raw text, and to a translated "unknown" when that is empty. Model charges are named by
 * vendor, others by subject or service.
 */
import type { PageTextKey, PageTranslate } from "#/texts/page-texts";

const sources = new Map<string, PageTextKey>([
  ["SERVICE_LLM", "billing.source.llm"],
  ["SERVICE_MERIX_API", "billing.source.merixApi"],
  ["SERVICE_STUDIO_SERVER", "billing.source.studioServer"],
  ["SERVICE_CLOUD_TASK", "billing.source.cloudTask"],
  ["SERVICE_AUTH_LINK", "billing.source.authLink"],
  ["SERVICE_ZAVIK_CONNECTOR", "billing.source.connector"],
]);

/** How the ids of a vendor's models begin. */
const vendors = Object.entries({
  OpenAI: /^(openai\/|gpt|o1|o3|o4|text-embedding|whisper|tts)/,
  Anthropic: /^(anthropic\/|claude)/,
  Google: /^(google\/|gemini)/,
  DeepSeek: /^deepseek/,
  Moonshot: /^(moonshot|kimi)/,
  Alibaba: /^qwen/,
  ByteDance: /^doubao/,
  xAI: /^grok/,
  Mistral: /^mistral/,
  Meta: /^(meta|llama)/,
  Perplexity: /^(perplexity\/|sonar)/,
  Fal: /^fal\//,
});

/** What a charge was for. */
export function recordSubjectLabel(source: string, subject: string, t: PageTranslate): string {
  if (source === "SERVICE_LLM") return modelVendorOf(subject, t);
  return subject || billingSourceLabel(source, t);
}

export function billingSourceLabel(source: string, t: PageTranslate): string {
  const known = sources.get(source);
  return known ? t(known) : source || t("billing.source.unknown");
}

export function modelVendorOf(modelId: string, t: PageTranslate): string {
  // Trims, lowers the case and turns a leading "name:" into "name/", so one pattern fits both
  // spellings: "anthropic:claude-sonnet" is tested as "anthropic/claude-sonnet".
  const id = modelId
    .trim()
    .toLowerCase()
    .replace(/^([^/:]+):/, "$1/");
  const vendor = vendors.find(([, beginning]) => beginning.test(id))?.[0];
  // The fallback is cut from modelId, not from id, and so keeps its capitals: "Vendor
  // X:some-model" gives "Vendor X".
  return vendor ?? (modelId.split(/[/:]/)[0]!.trim() || t("billing.source.unknown"));
}

/** Where credits come from. */
export function balanceSourceLabel(sourceType: string, t: PageTranslate): string {
  // Text keys are in lower case with dashes, so "BONUS_Monthly" is looked up as "bonus-monthly".
  return (
    t.find("billing.balanceSource", sourceType.toLowerCase().replaceAll("_", "-")) ??
    (sourceType || t("billing.source.unknown"))
  );
}
