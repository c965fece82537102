import type { PageTextKey } from "#/texts/page-texts";

interface Service {
  readonly label: string;
  /** What stands under a credential's name. */
  readonly listLabel: string;
  readonly signIn: PageTextKey;
  /** What the user's own client is always allowed; absent where the service knows no scopes. */
  readonly scopes?: readonly string[];
}

const google = { signIn: "vault.sign-in-with-google" } as const;
const googleScope = (name: string) => `https://www.googleapis.com/auth/${name}`;
const drive = googleScope("drive");
const driveFile = googleScope("drive.file");

const services = {
  google_docs_oauth2: {
    ...google,
    label: "Google Docs",
    listLabel: "Google Docs OAuth2",
    scopes: [googleScope("documents"), driveFile, drive],
  },
  google_sheets_oauth2: {
    ...google,
    label: "Google Sheets",
    listLabel: "Google Sheets OAuth2",
    scopes: [googleScope("spreadsheets"), driveFile, drive],
  },
  google_slides_oauth2: {
    ...google,
    label: "Google Slides",
    listLabel: "Google Slides OAuth2",
    scopes: [googleScope("presentations"), drive, driveFile],
  },
  google_oauth2: { ...google, label: "Google OAuth 2.0", listLabel: "Google OAuth2", scopes: [] },
  notion_oauth2: {
    label: "Notion OAuth 2.0",
    listLabel: "Notion OAuth2",
    signIn: "vault.sign-in-with-notion",
  },
  github_oauth2: {
    label: "GitHub OAuth 2.0",
    listLabel: "Github OAuth2",
    signIn: "vault.sign-in-with-github",
    scopes: [],
  },
  calendly_oauth2: {
    label: "Calendly OAuth 2.0",
    listLabel: "Calendly OAuth2",
    signIn: "vault.sign-in-with-calendly",
  },
  typeform_oauth2: {
    label: "Typeform OAuth 2.0",
    listLabel: "Typeform OAuth2",
    signIn: "vault.sign-in-with-typeform",
    scopes: ["offline"],
  },
  airtable_oauth2: {
    label: "Airtable OAuth 2.0",
    listLabel: "Airtable OAuth2",
    signIn: "vault.sign-in-with-airtable",
    scopes: [],
  },
} as const satisfies Record<string, Service>;

export type CredentialType = keyof typeof services;

/** The services that a credential can sign in to, in the order in which users choose. */
export const credentialTypes = Object.keys(services) as readonly CredentialType[];

/** What is known of a credential's service: nothing, when a newer client has made the credential. */
export function credentialService(type: string): Service | undefined {
  return Object.hasOwn(services, type) ? services[type as CredentialType] : undefined;
}

export const credentialTypeLabel = (type: string): string => credentialService(type)?.label ?? type;

/** "custom" asks for the user's own OAuth client; "both" also offers the vault service's. */
export function credentialAuthMode(type: string): "both" | "custom" {
  return type === "google_oauth2" ? "custom" : "both";
}

/** How many scopes the user's own OAuth client must at least name, if any. */
export function credentialMinScopeCount(type: string): number | undefined {
  return type === "airtable_oauth2" ? 1 : undefined;
}
