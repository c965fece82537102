import { deployment } from "#/pages/client/deployment";
import { routes } from "#/pages/client/routes";

const codeKey = "invitation_code";
/** Links may name the code otherwise. */
const aliases = ["invitation", "invitation_id"];

/** What one sends to a friend: it opens in any browser. */
export function buildInviteUrl(code: string): string {
  return new URL(`${routes.invite}?${codeQuery(code)}`, deployment().webAppURL).href;
}

/** Opens the mobile application. */
export const buildInviteDeepLink = (code: string): string => `zavik://invite?${codeQuery(code)}`;

export function readInvitationCode(query: URLSearchParams): string {
  const values = [codeKey, ...aliases].map((key) => query.get(key)?.trim());
  return values.find((value) => value) ?? "";
}

const codeQuery = (code: string) => new URLSearchParams({ [codeKey]: code });
