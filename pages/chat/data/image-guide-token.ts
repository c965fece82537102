import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { needed, numberOf, type Read, recordReader, textOf } from "#/base/read-fields";
import { backendEndpoints } from "#/pages/client/endpoints";
import { type ProtectedStorage, protectedStorage } from "#/pages/client/protected-storage";
import { fetchJson } from "#/pages/client/request";

/** With it an agent outside signs in as the user, for a short time. */
export interface CachedSessionToken {
  /** Milliseconds since the epoch. */
  readonly expiresAt: number;
  readonly sessionToken: string;
}

/** Stands in the guide's text where the token goes. */
const sessionTokenPlaceholder = "X".repeat(15);
const defaultTtl = 1800;

/** Signs in a program that has no cookies, such as an agent on a command line. */
export type SessionToken = Read<typeof readSessionToken>;
const readSessionToken = recordReader({
  session_token: needed(textOf),
  /** Seconds. */
  expires_in: numberOf,
});

export function createFastLoginSessionToken(): Promise<SessionToken> {
  const url = `${backendEndpoints.apiURL}/v1/auth/fast_login/session_token`;
  return fetchJson(url, readSessionToken, { method: "POST", body: "{}" });
}

/** For how many seconds a new token is valid, given what the service says of it. */
export function sessionTokenTtl(expiresIn: unknown): number {
  return typeof expiresIn === "number" && expiresIn > 0 && expiresIn < Infinity
    ? Math.floor(expiresIn)
    : defaultTtl;
}

/** The token of one user, kept until it expires so that a reload needs no new one. */
export function cachedSessionToken(userId: string, storage: ProtectedStorage = protectedStorage) {
  const key = `zavik-kesh-image-guide-session-token:${userId}`;
  const clear = () => {
    try {
      storage.removeItem(key);
    } catch (error) {
      console.error("[PageWebChatImageGuide] Failed to clear cached session token:", error);
    }
  };
  return {
    clear,
    async read(now = Date.now()): Promise<CachedSessionToken | undefined> {
      const record = tryParseJson((await storage.getItem(key)) ?? "");
      if (isCachedToken(record) && record.expiresAt > now) return record;
      clear();
      return undefined;
    },
    async write({ expiresAt, sessionToken }: CachedSessionToken): Promise<void> {
      try {
        await storage.setItem(key, JSON.stringify({ expiresAt, sessionToken }));
      } catch (error) {
        console.error("[PageWebChatImageGuide] Failed to cache session token:", error);
      }
    },
  };
}

function isCachedToken(value: unknown): value is CachedSessionToken {
  if (!isRecord(value)) return false;
  const { sessionToken, expiresAt } = value;
  return typeof sessionToken === "string" && sessionToken !== "" && Number.isFinite(expiresAt);
}

/** Shows enough of a token to tell it from another. */
export function maskToken(token: string): string {
  if (token.length <= 8) return "*".repeat(token.length);
  return token.slice(0, 4) + "*".repeat(token.length - 8) + token.slice(-4);
}

/** What to tell the agent: as it is copied, and as it is shown. */
export function agentInstructions(text: string, sessionToken: string) {
  const withToken = (token: string) => text.replaceAll(sessionTokenPlaceholder, () => token);
  return { copied: withToken(sessionToken), displayed: withToken(maskToken(sessionToken)) };
}
