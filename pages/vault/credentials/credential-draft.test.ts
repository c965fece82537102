/*
 * Takes drafts through the faults, the check and the request in the order the dialog uses, and
 * compares what would be sent.
 */
import { expect, test } from "vitest";
import type { PageTranslate } from "#/texts/page-texts";
import {
  canSignIn,
  type CredentialDraft,
  credentialFaults,
  newCredential,
  signInRequestOf,
} from "./credential-draft";

const client = { name: "Mine", clientID: "id", clientSecret: "word", chosenAuthType: "custom" } as const;
const account = { ...client, chosenAuthType: "with_account" } as const;
/**
 * What a request with the user's own client has in common, whatever its scopes.
 */
const own = { isUserDefined: true, clientSecret: "word" };
const t = ((key: string) => key) as PageTranslate;

// An empty object stands for a sign-in that can't begin: missing client texts, a repeated
// "offline", which the type already asks for, or too few or empty scopes.
test.each([
  ["google_docs_oauth2", account, { isUserDefined: false }],
  ["google_oauth2", account, { ...own, scope: [] }], // this service knows no other way
  ["google_oauth2", { name: "Mine" }, {}],
  ["notion_oauth2", client, own],
  [
    "typeform_oauth2",
    { ...client, otherScopes: ["forms:read"] },
    { ...own, scope: ["offline", "forms:read"] },
  ],
  ["typeform_oauth2", { ...client, otherScopes: ["offline"] }, {}],
  ["airtable_oauth2", client, {}],
  ["airtable_oauth2", { ...client, otherScopes: [""] }, {}],
  ["airtable_oauth2", { ...client, otherScopes: ["data"] }, { ...own, scope: ["data"] }],
] as [string, Partial<CredentialDraft>, object][])(
  "a sign-in to %s with %j sends %j, or can't begin",
  (type, entries, sent) => {
    // Kept beside the draft because an own client that equals it may not sign in.
    const first = newCredential(type);
    const draft = { ...first, ...entries };
    const faults = credentialFaults(draft, { own: undefined, isTaken: () => false }, t);
    const request = canSignIn(draft, first, faults) ? signInRequestOf(draft, "https://zavik.test") : {};
    const { isUserDefined, clientSecret, scope } = request as Partial<ReturnType<typeof signInRequestOf>>;
    // `toEqual` takes undefined fields for missing ones, so the empty request matches {}.
    expect({ isUserDefined, clientSecret, scope }).toEqual(sent);
  },
);
