/*
 * Makes a link that carries its own permission, for a plain GET. The request is written down in a
 * fixed form and hashed, and the hash is signed together with the time and the scope. The service
 * repeats these steps with what it receives, so each encoding, order and separator must agree to
 * the letter.
 */
import type { StsToken } from "./storage-grant";

interface LinkTerms {
  /** By the storage's own clock. */
  readonly at: Date;
  readonly seconds: number;
  readonly parameters: Readonly<Record<string, string>>;
}

/**
 * Signs a link by the newer scheme of the storage. The library can do so, too, but only by this machine's clock, and the
 * storage takes no link that begins in the future.
 */
export async function signPreviewLink(
  { origin, pathname }: URL,
  key: string,
  { credentials, storage }: StsToken,
  { at, seconds, parameters }: LinkTerms,
): Promise<string> {
  // Drops hyphens, colons and fractions, so 08:30:00.000Z ends as "T083000Z". The first eight
  // characters are the day for the scope.
  const time = at.toISOString().replaceAll(/[-:]|\.\d+/g, "");
  // The region goes without its prefix: "oss-eu-central-1" becomes "eu-central-1".
  const scope = [time.slice(0, 8), storage.region.replace(/^oss-/, ""), "oss", "aliyun_v4_request"];
  // Sorted after encoding, as the signature covers the query in this form.
  const query = Object.entries({
    ...parameters,
    "x-oss-credential": [credentials.accessKeyId, ...scope].join("/"),
    "x-oss-date": time,
    "x-oss-expires": String(seconds),
    "x-oss-security-token": credentials.sessionToken,
    "x-oss-signature-version": "OSS4-HMAC-SHA256",
  })
    .map(([name, value]) => `${encode(name)}=${encode(value)}`)
    .toSorted()
    .join("&");
  // Encodes between the slashes, which have to stay.
  const resource = `/${storage.bucket}/${key}`.split("/").map(encode).join("/");
  const request = ["GET", resource, query, "", "", "UNSIGNED-PAYLOAD"].join("\n");
  const digest = hex(await crypto.subtle.digest("SHA-256", bytesOf(request)));
  let signature = bytesOf(`aliyun_v4${credentials.secretAccessKey}`);
  const text = ["OSS4-HMAC-SHA256", time, scope.join("/"), digest].join("\n");
  // Each result is the secret for the next step: four for the scope, and the fifth signs the text.
  for (const part of [...scope, text]) signature = await sign(signature, part);
  // The signature comes last, as it can't cover itself.
  return `${origin}${pathname}?${query}&x-oss-signature=${hex(signature)}`;
}

async function sign(secret: BufferSource, text: string): Promise<Uint8Array<ArrayBuffer>> {
  const algorithm = { name: "HMAC", hash: "SHA-256" };
  const key = await crypto.subtle.importKey("raw", secret, algorithm, false, ["sign"]);
  return new Uint8Array(await crypto.subtle.sign("HMAC", key, bytesOf(text)));
}

const bytesOf = (text: string) => new TextEncoder().encode(text);

const hex = (bytes: ArrayBuffer | Uint8Array) =>
  Array.from(new Uint8Array(bytes), (byte) => byte.toString(16).padStart(2, "0")).join("");

/**
 * `encodeURIComponent` leaves these characters alone, but the scheme wants them encoded: "("
 * becomes "%28".
 */
function encode(text: string): string {
  return encodeURIComponent(text).replaceAll(
    /[!'()*]/g,
    (character) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`,
  );
}
