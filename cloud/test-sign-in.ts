/** Signs a user in as a browser does, and answers the cookies that it sends from then on. */
export async function signInTo(webAppURL: string, uid = "alex"): Promise<string> {
  const body = new URLSearchParams({ uid });
  return cookieHeader(await fetch(`${webAppURL}/sign-in`, { method: "POST", body, redirect: "manual" }));
}

/** What a browser sends back of an answer's cookies. */
export function cookieHeader({ headers }: Response): string {
  return headers
    .getSetCookie()
    .map((cookie) => cookie.split(";", 1)[0])
    .join("; ");
}
