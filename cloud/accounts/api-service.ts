/*
 * Answers the HTTP requests about users: signing in and out, session tokens, and profiles. A
 * signed-in client gets a short-lived id, and whoever posts it back receives session cookies for
 * the same user. All state lives in `Accounts`; the routes only read the request and shape the
 * answer.
 */
import { AuthId } from "#/contracts/users";
import { HttpError } from "../http/http-error";
import { createRoutes, signedInUser } from "../http/routes";
import type { CloudService } from "../service";
import { type Accounts, officialTeam } from "./accounts";

/** Who the users are, and how a client becomes one of them. */
export function createApiService(accounts: Accounts): CloudService {
  return createRoutes("api", {
    "GET /v1/auth/auth_id": (request) => ({ json: accounts.createAuthId(signedInUser(request)) }),

    "POST /v1/auth/auth_id": async (request) => {
      const { authID } = AuthId.pick({ authID: true }).parse(await request.json());
      // Taking the id also deletes it, so posting it a second time ends in the 401 below, just as
      // an unknown or expired id does.
      const user = accounts.takeAuthId(authID);
      if (!user) throw new HttpError(401, "This id has expired or was used before", "UNAUTHORIZED");
      return { headers: { "set-cookie": accounts.signIn(user) }, json: { success: true } };
    },

    "POST /v1/auth/logout": ({ headers }) => ({
      headers: { "set-cookie": accounts.signOut(headers) },
      json: { success: true },
    }),

    "POST /v1/auth/fast_login/session_token": (request) => ({
      json: accounts.createSessionToken(signedInUser(request)),
    }),

    "GET /v1/users/profile": (request) => ({ json: signedInUser(request) }),

    "GET /v1/users/summaries": ({ query }) => {
      const known = query.getAll("user_ids").flatMap((uid) => {
        // The team is a constant and not one of the stored users, so it is checked before the
        // lookup.
        if (uid === officialTeam.uid) return [officialTeam];
        const user = accounts.find(uid);
        // Leaves out the email address, which a summary doesn't show. Unknown ids vanish: asking
        // for "alex" and "nobody" gives an object with the one key "alex".
        return user ? [{ uid, username: user.username, nickname: user.nickname, url: user.url }] : [];
      });
      return { json: Object.fromEntries(known.map((summary) => [summary.uid, summary])) };
    },
  });
}
