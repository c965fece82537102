/** The services that a credential can sign in to. @public */
export const credentialTypes = [
  "google_docs_oauth2",
  "google_sheets_oauth2",
  "google_slides_oauth2",
  "google_oauth2",
  "notion_oauth2",
  "github_oauth2",
  "calendly_oauth2",
  "typeform_oauth2",
  "airtable_oauth2",
] as const;
export type CredentialType = (typeof credentialTypes)[number];

/** "custom" asks for the user's own OAuth client; "both" also offers the vault service's. @public */
export function credentialAuthMode(type: string): "both" | "custom" {
  return type === "google_oauth2" ? "custom" : "both";
}

/** How many scopes the user's own OAuth client must at least name, if any. @public */
export function credentialMinScopeCount(type: string): number | undefined {
  return type === "airtable_oauth2" ? 1 : undefined;
}

/** @public */
export const isGoogleCredentialType = (type: string): boolean => type.startsWith("google_");

interface CredentialOrigin {
  /** False when the vault service's own OAuth client has signed in. */
  readonly metadata?: { readonly isUserDefined: boolean };
}

/** Tells whether the user has signed in with an account only, and knows no client of it. @public */
export const isWithAccountCredential = ({ metadata }: CredentialOrigin): boolean =>
  metadata?.isUserDefined === false;
