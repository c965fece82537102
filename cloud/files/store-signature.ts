/*
 * Checks signed store requests by computing the signature again from the key's secret and
 * comparing. The caller first asks `claimedKeyOf` for an id, looks up the key, and hands it to
 * `checkSignature`. That tests the token, then the time, then the signature, throws a
 * `StoreRefusal` at the first failure and returns nothing on success. `signLink` covers links of
 * version 4, `sign` the older links and headers.
 */
import { createHash, createHmac } from "node:crypto";
import type { CloudRequest } from "../service";
import { StoreRefusal } from "./store-refusal";

/** With these a client signs its requests. */
export interface StoreKey {
  readonly id: string;
  readonly secret: string;
  /** Sent along with each request. */
  readonly token: string;
}

/** Query parameters that change what a request means, so that the older signatures cover them. */
const signedParameters =
  /^(uploads|uploadId|partNumber|delete|security-token|x-oss-process|response-[a-z-]+)$/;

/** Which key a request claims to be signed with. */
export function claimedKeyOf({ query, headers }: CloudRequest): string | undefined {
  // Looks in a version 4 link, an older link and the header, in this order. The credential has
  // more parts after the id, divided by slashes. The result is just a claim until `checkSignature`
  // has passed.
  return (
    query.get("x-oss-credential")?.split("/")[0] ??
    query.get("OSSAccessKeyId") ??
    /^OSS ([^:]+):/.exec(headers.authorization ?? "")?.[1]
  );
}

/** How far the time of a request may be from the store's. */
const mostSkewMs = 900_000;

/** Refuses a request to a bucket that doesn't carry a signature which only the key's owner can make, and just now. */
export function checkSignature(request: CloudRequest, bucket: string, key: StoreKey, now: number): void {
  const { query, headers } = request;
  const token =
    query.get("x-oss-security-token") ?? query.get("security-token") ?? headers["x-oss-security-token"];
  // A request without a token is refused here too, as undefined differs from the key's.
  if (token !== key.token) throw unsigned("InvalidSecurityToken");
  // One can't tell any more whether it was a HEAD.
  const methods = request.method === "GET" ? ["GET", "HEAD"] : [request.method];
  if (query.has("x-oss-signature")) {
    // Puts the compact date into a form that `Date.parse` reads: 20260102T030405Z becomes
    // 2026-01-02T03:04:05Z.
    const from = Date.parse(
      query.get("x-oss-date")!.replace(/^(.{4})(..)(..T..)(..)(..Z)$/, "$1-$2-$3:$4:$5"),
    );
    // Only a start in the future is held against the skew. An old one is fine as long as the
    // link's lifetime, counted from it, hasn't run out.
    if (from > now + mostSkewMs) throw tooSkewed(from, now);
    checkExpiry(from + Number(query.get("x-oss-expires")) * 1000, now);
    const isRight = methods.some(
      (method) => signLink(request, method, bucket, key.secret) === query.get("x-oss-signature"),
    );
    if (!isRight) throw unsigned("SignatureDoesNotMatch");
    return;
  }
  const expires = query.get("Expires");
  const date = Date.parse(String(headers["x-oss-date"]));
  // A link is bound by its expiry alone; a request signed in a header has to be dated within 15
  // minutes of now, either way.
  if (expires) checkExpiry(Number(expires) * 1000, now);
  else if (!(Math.abs(date - now) <= mostSkewMs)) throw tooSkewed(date, now);
  const signature = query.get("Signature") ?? /:(.+)$/.exec(headers.authorization ?? "")?.[1];
  const isRight = methods.some((method) => sign(request, method, bucket, key.secret) === signature);
  if (!isRight) throw unsigned("SignatureDoesNotMatch");
}

const unsigned = (code: string) => new StoreRefusal(403, "The request is not signed as it should be", code);

function tooSkewed(date: number, now: number): StoreRefusal {
  const message = "The difference between the request time and the current time is too large.";
  return new StoreRefusal(403, message, "RequestTimeTooSkewed", {
    MaxAllowedSkewMilliseconds: String(mostSkewMs),
    RequestTime: timeText(date),
    ServerTime: timeText(now),
  });
}

/**
 * The very millisecond of expiry still passes. NaN doesn't, so an unreadable time counts as
 * expired.
 */
function checkExpiry(expiresAt: number, now: number): void {
  if (expiresAt >= now) return;
  const times = { Expires: timeText(expiresAt), ServerTime: timeText(now) };
  throw new StoreRefusal(403, "Request has expired.", "AccessDenied", times);
}

/**
 * `toISOString` throws on an invalid date, which would hide the refusal behind another error.
 */
const timeText = (time: number) => (Number.isNaN(time) ? "" : new Date(time).toISOString());

/** Version 1: in a header, or in a link that expires. */
function sign(
  { path, query, headers }: CloudRequest,
  method: string,
  bucket: string,
  secret: string,
): string {
  // Sorted by name, because client and store must arrive at the same text whatever order the
  // headers came in.
  const storeHeaders = Object.entries(headers)
    .filter(([name]) => name.startsWith("x-oss-"))
    .toSorted(([a], [b]) => (a < b ? -1 : 1))
    .map(([name, value]) => `${name}:${String(value).trim()}`);
  // A parameter without a value is written as its bare name, "uploads" rather than "uploads=".
  const parameters = [...query]
    .filter(([name]) => signedParameters.test(name))
    .map(([name, value]) => (value ? `${name}=${value}` : name))
    .toSorted();
  // The older signature covers the decoded path, while `signLink` encodes it anew.
  const resource = `/${bucket}${decodeURIComponent(path)}`;
  const text = [
    method,
    headers["content-md5"] ?? "",
    headers["content-type"] ?? "",
    query.get("Expires") ?? headers["x-oss-date"] ?? "",
    ...storeHeaders,
    parameters.length > 0 ? `${resource}?${parameters.join("&")}` : resource,
  ].join("\n");
  return createHmac("sha1", secret).update(text).digest("base64");
}

/** Version 4, in a link. */
function signLink({ path, query }: CloudRequest, method: string, bucket: string, secret: string): string {
  // Day and region are taken from the request, but changing them changes the derived key and so
  // the signature.
  const [, day = "", region = ""] = query.get("x-oss-credential")!.split("/");
  // The signature can't cover itself; all other parameters are covered. They are encoded before
  // sorting, so the order is that of the encoded text.
  const parameters = [...query]
    .filter(([name]) => name !== "x-oss-signature")
    .map(([name, value]) => (value ? `${encode(name)}=${encode(value)}` : encode(name)))
    .toSorted();
  const resource = `/${bucket}${decodeURIComponent(path)}`.split("/").map(encode).join("/");
  const request = [method, resource, parameters.join("&"), "", "", "UNSIGNED-PAYLOAD"].join("\n");
  const scope = [day, region, "oss", "aliyun_v4_request"];
  const digest = createHash("sha256").update(request).digest("hex");
  const text = ["OSS4-HMAC-SHA256", query.get("x-oss-date"), scope.join("/"), digest].join("\n");
  // Each digest is the key for the next part: the prefixed secret signs the day, that result signs
  // the region, and so on.
  const key = scope.reduce<string | Buffer>(
    (former, part) => createHmac("sha256", former).update(part).digest(),
    `aliyun_v4${secret}`,
  );
  return createHmac("sha256", key).update(text).digest("hex");
}

/**
 * `encodeURIComponent` leaves these five characters alone, but the signed text needs them escaped
 * too: "(" becomes %28.
 */
function encode(text: string): string {
  return encodeURIComponent(text).replaceAll(
    /[!'()*]/g,
    (character) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`,
  );
}
