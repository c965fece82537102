import { nameIn, withHeaders } from "./shell/headers";
import type { HeaderRule, Headers } from "./shell/shell";

const allowedMethods = "GET,POST,PUT,PATCH,DELETE,OPTIONS";

/**
 * Lets the pages use services that don't know their origin: completes what the services answer, and lets their cookies
 * return from a page of another site.
 */
export function responseHeaderRule(pageOrigin: string, objectStorageDomain: string | undefined): HeaderRule {
  return ({ url, method, headers }) => {
    if (!objectStorageDomain || !new URL(url).hostname.endsWith(`.${objectStorageDomain}`)) {
      return { headers: serviceHeaders(headers, pageOrigin) };
    }
    // The provider refuses preflights of buckets without rules of their own.
    return { headers: storageHeaders(headers), ...(method === "OPTIONS" && { status: 200 }) };
  };
}

function serviceHeaders(headers: Headers, pageOrigin: string): Headers {
  const allowed = withHeaders(headers, {
    "Access-Control-Allow-Origin": pageOrigin,
    "Access-Control-Allow-Credentials": "true",
    "Access-Control-Allow-Methods": allowedMethods,
    // The last two go with questions for packages and with what one has said.
    "Access-Control-Allow-Headers":
      "Authorization,Content-Type,Accept,Origin,X-Requested-With,Cache-Control,Pragma,If-None-Match,X-Api-Request-Id",
  });
  const name = nameIn(allowed, "Set-Cookie");
  return { ...allowed, [name]: (allowed[name] ?? []).map(crossSiteCookie) };
}

function storageHeaders(headers: Headers): Headers {
  const allowed = withHeaders(headers, {
    "Access-Control-Allow-Origin": "*",
    "Access-Control-Allow-Methods": allowedMethods,
    "Access-Control-Allow-Headers": "*",
    "Access-Control-Max-Age": "86400",
  });
  const name = nameIn(allowed, "Access-Control-Expose-Headers");
  return { ...allowed, [name]: [...new Set([...(allowed[name] ?? []), "ETag"])] };
}

/** A cookie returns from a page of another site only as "SameSite=None; Secure". */
function crossSiteCookie(cookie: string): string {
  const [pair, ...attributes] = cookie
    .split(";")
    .map((part) => part.trim())
    .filter((part) => part !== "");
  if (!pair) return cookie;
  const taken = new Set(["", "samesite", "secure"]);
  const kept = attributes.filter((attribute) => {
    const name = attribute.split("=", 1)[0]!.trim().toLowerCase();
    return !taken.has(name) && taken.add(name);
  });
  return [pair, ...kept, "SameSite=None", "Secure"].join("; ");
}
