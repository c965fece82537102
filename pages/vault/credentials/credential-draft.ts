import { deepEqual } from "#/base/equality";
import type { SignInRequest } from "#/contracts/vault";
import type { Credential } from "#/pages/client/records/vault";
import type { PageTranslate } from "#/texts/page-texts";
import { itemNameFault, type NameOptions } from "../vault-name";
import { credentialAuthMode, credentialMinScopeCount, credentialService } from "./credential-types";

/** With an account alone, or with an OAuth client that the user has registered at the service. */
export type CredentialAuthType = "with_account" | "custom";

/** A credential while somebody describes it. */
export interface CredentialDraft {
  readonly type: string;
  /** The user's choice, where the service leaves one. */
  readonly chosenAuthType: CredentialAuthType;
  readonly name: string;
  readonly clientID: string;
  readonly clientSecret: string;
  /** Always asked for. */
  readonly fixedScopes: readonly string[];
  readonly otherScopes: readonly string[];
}

export const newCredential = (type: string): CredentialDraft => ({
  ...typeFields(type),
  chosenAuthType: "with_account",
  name: "",
  clientID: "",
  clientSecret: "",
});

/** What changes with the type. */
export const typeFields = (type: string) => ({
  type,
  fixedScopes: credentialService(type)?.scopes ?? [],
  otherScopes: [],
});

export function draftOfCredential({ type, name, metadata, value }: Credential): CredentialDraft {
  return {
    ...newCredential(type),
    chosenAuthType: metadata.isUserDefined ? "custom" : "with_account",
    name,
    clientID: value?.clientID ?? "",
    clientSecret: value?.clientSecret ?? "",
    // What was asked for once can be taken back.
    ...(value?.scope && { fixedScopes: [], otherScopes: value.scope }),
  };
}

export const authTypeOf = ({ type, chosenAuthType }: CredentialDraft): CredentialAuthType =>
  credentialAuthMode(type) === "both" ? chosenAuthType : "custom";

/** The texts that would be missed. */
export const writtenIn = ({
  name,
  clientID,
  clientSecret,
  otherScopes,
}: CredentialDraft): readonly string[] => [name, clientID, clientSecret, ...otherScopes];

export const hasScopes = ({ type }: CredentialDraft): boolean => !!credentialService(type)?.scopes;

export interface CredentialFaults {
  readonly name?: string | undefined;
  readonly clientID?: string | undefined;
  readonly clientSecret?: string | undefined;
  /** Of the other scopes, by their places. */
  readonly scopes?: readonly (string | undefined)[];
  readonly scopeCount?: string | undefined;
}

/** What keeps the user from signing in. */
export function credentialFaults(
  draft: CredentialDraft,
  names: NameOptions,
  t: PageTranslate,
): CredentialFaults {
  const name = itemNameFault("credential", draft.name, names, t);
  if (authTypeOf(draft) === "with_account") return { name };
  const client = {
    name,
    clientID: draft.clientID ? undefined : t("vault.error-tips-missing-credential-client-id"),
    clientSecret: draft.clientSecret ? undefined : t("vault.error-tips-missing-credential-client-secret"),
  };
  if (!hasScopes(draft)) return client;
  const all = [...draft.fixedScopes, ...draft.otherScopes];
  const isRepeated = (scope: string) => all.indexOf(scope) !== all.lastIndexOf(scope);
  return {
    ...client,
    scopes: draft.otherScopes.map((scope) => {
      if (!scope) return t("vault.error-tips-missing-scope-url");
      return isRepeated(scope) ? t("vault.error-tips-scope-duplicated") : undefined;
    }),
    scopeCount:
      all.length < (credentialMinScopeCount(draft.type) ?? 0)
        ? t("vault.error-tips-credential-scopes-size-insufficient")
        : undefined,
  };
}

export const canSignIn = (
  draft: CredentialDraft,
  first: CredentialDraft,
  faults: CredentialFaults,
): boolean =>
  // A client of one's own has nothing new to ask for until something is changed.
  (authTypeOf(draft) === "with_account" || !deepEqual(draft, first)) &&
  ![faults.name, faults.clientID, faults.clientSecret, faults.scopeCount, ...(faults.scopes ?? [])].some(
    Boolean,
  );

export function signInRequestOf(draft: CredentialDraft, callbackURL: string): SignInRequest {
  const { type, name, clientID, clientSecret, fixedScopes, otherScopes } = draft;
  if (authTypeOf(draft) === "with_account") return { name, type, isUserDefined: false, callbackURL };
  const scope = hasScopes(draft) && { scope: [...fixedScopes, ...otherScopes] };
  return { name, type, isUserDefined: true, clientID, clientSecret, ...scope, callbackURL };
}
