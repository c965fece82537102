/*
 * Builds one blank secret per type at load time, from a table of the key names such a secret
 * starts with, and turns type names into labels for display.
 */
import { type Secret, type SecretType, secretTypes } from "#/pages/client/records/vault";
import type { PageTranslate } from "#/texts/page-texts";

const keysOfTypes: Readonly<Record<SecretType, readonly string[]>> = {
  Custom: [""],
  AWS: ["AWS_ACCESS_KEY_ID", "AWS_ACCESS_KEY_KEY", "AWS_REGION"],
  AliCloud: ["ACCESSKEY_ID", "ACCESSKEY_SECRET"],
  Discord: ["DISCORD_PUBLIC_KEY", "DISCORD_BOT_TOKEN"],
  GitHub: ["GITHUB_TOKEN"],
  GoogleCloud: ["SERVICE_ACCOUNT_JSON"],
  HuggingFace: ["HF_TOKEN"],
  Reddit: ["REDDIT_APP_ID", "REDDIT_APP_SECRET"],
  OpenAI: ["OPENAI_API_KEY"],
  Slack: ["SLACK_BOT_TOKEN"],
  SiliconFlow: ["SILICON_FLOW_TOKEN"],
};

/** What a new secret of each type begins as. */
export const secretTemplates = Object.fromEntries(
  secretTypes.map((type) => [type, createTemplate(type)]),
) as Readonly<Record<SecretType, Required<Secret>>>;

/**
 * Runs while the module loads, so `keysOfTypes` has to stand above `secretTemplates`. For AWS it
 * gives the id `aws`, the name `AWS` and three pairs with blank values.
 */
function createTemplate(type: SecretType): Required<Secret> {
  const value = keysOfTypes[type].map((key) => ({ key, value: "" }));
  return { id: type.toLowerCase(), name: type, kind: "secret", type, updatedAt: 0, value };
}

const spacedNames = new Map<string, string>([
  ["GoogleCloud", "Google Cloud"],
  ["HuggingFace", "Hugging Face"],
  ["SiliconFlow", "Silicon Flow"],
]);

/**
 * `GoogleCloud` becomes `Google Cloud`, while a type without an entry, such as `GitHub` or one
 * unknown here, is shown as it is.
 */
export function secretTypeLabel(type: string, t: PageTranslate): string {
  return type === "Custom" ? t("vault.custom") : (spacedNames.get(type) ?? type);
}
