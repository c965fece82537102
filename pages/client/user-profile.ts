import { orNull } from "#/base/read-fields";
import { deployment } from "./deployment";
import { backendEndpoints } from "./endpoints";
import { readUser, type User } from "./records/user";
import { fetchJson } from "./request";
import { RequestError } from "./request-error";

export const ANONYMOUS_USER_ID = "anonymous";

/** Who uses the pages that are open to everybody when nobody is signed in. */
export const guestUser: User = {
  uid: ANONYMOUS_USER_ID,
  username: "anonymous",
  nickname: "Guest",
  email: "",
  url: "",
};

/** The service doesn't tell who is signed in, so nobody may be taken for a guest. */
export class ProfileUnavailableError extends Error {
  override readonly name = "ProfileUnavailableError";
}

let latest: Promise<User | undefined> | undefined;
let resets = 0;

/** The signed-in user, or nothing when nobody is signed in. Asks once, until `clearAuthRouteLoaderCache`. */
export async function fetchUserProfile(): Promise<User | undefined> {
  const request = (latest ??= requestUserProfile());
  const resetsBefore = resets;
  try {
    const user = await request;
    if (resets === resetsBefore) return user;
  } catch (error) {
    if (resets === resetsBefore) {
      if (latest === request) latest = undefined;
      throw error;
    }
  }
  // Somebody has signed in or out meanwhile, so the answer may be about another user.
  return fetchUserProfile();
}

/** Forgets who is signed in: whoever signs in or out calls it. */
export function clearAuthRouteLoaderCache(): void {
  latest = undefined;
  resets++;
}

/** Who is signed in at this moment, or nothing for nobody. */
export async function requestUserProfile(): Promise<User | undefined> {
  const url = backendEndpoints.apiURL + deployment().profilePath;
  try {
    // The page is blank meanwhile. The one that says so tries again by itself.
    return (await fetchJson(url, orNull(readUser), { tries: 1 })) ?? undefined;
  } catch (cause) {
    // Each service has its own way to refuse a session that it doesn't know any more.
    if (cause instanceof RequestError && !cause.mayPass) return undefined;
    throw new ProfileUnavailableError("The account service doesn't tell who is signed in", { cause });
  }
}
