import type { SecretType, Vaultlet } from "#/pages/client/records/vault";
import type { CredentialType } from "./credentials/credential-types";

const google = "i-devicon:google";

/** The icon classes of the services whose keys a secret holds. Some services have a mark of their own for dark pages. */
export const secretTypeIcons = (dark: boolean): Readonly<Record<SecretType, string>> => ({
  Custom: "i-hugeicons:key-01",
  AWS: dark ? "i-skill-icons:aws-light" : "i-skill-icons:aws-dark",
  AliCloud: "i-ant-design:aliyun-outlined",
  Discord: "i-logos:discord-icon",
  GitHub: dark ? "i-skill-icons:github-light" : "i-skill-icons:github-dark",
  GoogleCloud: "i-devicon:googlecloud",
  HuggingFace: "i-logos:hugging-face-icon",
  Reddit: "i-logos:reddit-icon",
  OpenAI: "i-simple-icons:openai",
  Slack: "i-logos:slack-icon",
  SiliconFlow: "i-hugeicons:ai-chip",
});

export const credentialTypeIcons = (dark: boolean): Readonly<Record<CredentialType, string>> => ({
  google_docs_oauth2: google,
  google_sheets_oauth2: google,
  google_slides_oauth2: google,
  google_oauth2: google,
  notion_oauth2: "i-devicon:notion",
  github_oauth2: dark ? "i-skill-icons:github-light" : "i-skill-icons:github-dark",
  calendly_oauth2: "i-simple-icons:calendly",
  typeform_oauth2: "i-logos:typeform-icon?mask",
  airtable_oauth2: "i-logos:airtable",
});

/** The icon class of an item, also where a newer client has given it a type that nobody here knows. */
export function vaultItemIcon({ kind, type }: Pick<Vaultlet, "kind" | "type">, dark: boolean): string {
  const icons: Readonly<Record<string, string>> =
    kind === "secret" ? secretTypeIcons(dark) : credentialTypeIcons(dark);
  return Object.hasOwn(icons, type) ? icons[type]! : "i-hugeicons:key-01";
}
