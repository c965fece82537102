/*
 * Issues short-lived keys for one user's part of a shared bucket and later decides which objects a
 * signed request may use. Both routes get their key from `#issue`, which stores it in the `#keys`
 * map. `check` finds it there by the id that the request claims, tests its age and the signature,
 * and returns a test for object names. The fault registered in the constructor changes the same
 * state while the cloud runs: the keys, the quota text, the clock offset and the bucket's objects.
 */
import { createHmac, randomBytes, randomUUID } from "node:crypto";
import { z } from "zod";
import { SignatureInput, type StsToken } from "#/contracts/storage";
import { HttpError } from "../http/http-error";
import { type RouteTable, signedInUser } from "../http/routes";
import type { CloudContext, CloudRequest } from "../service";
import type { Bucket } from "./bucket";
import { checkSignature, claimedKeyOf, type StoreKey } from "./store-signature";

/**
 * What a key opens isn't stored: `check` derives the prefix from `uid` on each request.
 */
interface IssuedKey extends StoreKey {
  readonly uid: string;
  /** Milliseconds since the epoch. */
  readonly expiresAt: number;
}

const bucketName = "user-files";
const region = "oss-local";
/**
 * One hour, for keys from `GET /api/sts`. A signed link brings its own lifetime, in seconds.
 */
const grantMs = 3600_000;

/** Gives users keys to their own part of the bucket, and knows them again. */
export class StorageGrants {
  readonly #keys: Map<string, IssuedKey>;
  readonly #clock: CloudContext["clock"];
  /** The bucket itself, too: its own name below this one is known to browsers only. */
  readonly #endpoint: string;
  /**
   * Only reported with the next grants; `check` doesn't look at it.
   */
  #quota = "normal";
  /**
   * Shifts the time for the signature check only. Whether a key has ended is measured by the
   * unshifted clock.
   */
  #aheadMs = 0;

  constructor({ state, clock, control, settings }: CloudContext, bucket: Bucket) {
    this.#keys = state.collection("storage-keys");
    this.#clock = clock;
    // Only the port of the configured address is used; the host is replaced by localhost.
    const { port } = new URL(settings.endpoints.PROD.cloudStoragePublicDomain);
    this.#endpoint = `http://localhost:${port}`;
    control.fault(
      "user-files",
      z.strictObject({
        user: z.string().default("alex"),
        /** What the next grants say of the room that is left. */
        quota: z.enum(["normal", "exceeded"]).optional(),
        /** Ends all keys that have been given out. */
        endKeys: z.boolean().default(false),
        /** By how many seconds the clocks of everybody else are slow. */
        clockAhead: z.number().optional(),
        /** Files with these names, "#" standing for a number, of which there are so many. */
        add: z.array(z.string()).default([]),
        count: z.int().positive().default(1),
        /** Somebody else deletes these. */
        remove: z.array(z.string()).default([]),
      }),
      async ({ user, quota, endKeys, clockAhead, add, count, remove }) => {
        this.#quota = quota ?? this.#quota;
        // Compared with undefined because 0 is a meaningful value: it takes the offset away again.
        if (clockAhead !== undefined) this.#aheadMs = clockAhead * 1000;
        if (endKeys) this.#keys.clear();
        for (const name of add) {
          // For alex, "a#.txt" with a count of 3 gives users/alex/a1.txt to a3.txt. Only the first
          // "#" is replaced, and a name without one gives the same key each time.
          const key = (number: number) => prefixOf(user) + name.replace("#", String(number));
          const first = await bucket.put(key(1), "text/plain", Buffer.from(`This is ${name}.\n`));
          for (let number = 2; number <= count; number++) {
            // Only the first object goes through `put`; the others reuse its record under their
            // own keys. Number 2 is dated two hours before the first, number 3 three hours, so
            // their times differ.
            bucket.objects.set(key(number), { ...first, changedAt: first.changedAt - number * 3600_000 });
          }
        }
        // Runs after the adding, so a name in both lists ends up deleted. A "#" is taken literally
        // here.
        for (const name of remove) bucket.objects.delete(prefixOf(user) + name);
        const isTheirs = (key: string) => key.startsWith(prefixOf(user));
        return {
          objects: [...bucket.objects.keys()].filter(isTheirs),
          unfinished: [...bucket.uploads.values()].map(({ key }) => key).filter(isTheirs),
        };
      },
    );
  }

  /** Answers which objects the one who signed the request may use. */
  check(request: CloudRequest): (key: string) => boolean {
    const key = this.#keys.get(claimedKeyOf(request) ?? "");
    const now = this.#clock.now();
    // The age has to be tested here, since `checkSignature` is given the key without looking at
    // `expiresAt`.
    if (!key || key.expiresAt < now)
      throw new HttpError(403, "This key is not known, or not any more", "InvalidAccessKeyId");
    checkSignature(request, bucketName, key, now + this.#aheadMs);
    return (used) => used.startsWith(prefixOf(key.uid));
  }

  routes(): RouteTable {
    return {
      "GET /api/sts": (request) => {
        const key = this.#issue(signedInUser(request).uid, grantMs);
        const data: StsToken = {
          credentials: { accessKeyId: key.id, secretAccessKey: key.secret, sessionToken: key.token },
          storage: {
            endpoint: this.#endpoint,
            cname: this.#endpoint,
            region,
            bucket: bucketName,
            prefix: prefixOf(key.uid),
          },
          quota: { status: this.#quota },
        };
        return { json: { success: true, data } };
      },

      "POST /api/sts/signature_url/self": async (request) => {
        const { uid } = signedInUser(request);
        const { key: name, expires } = SignatureInput.parse(await request.json());
        // The link gets a key of its own that ends with it, so asking for a link doesn't prolong
        // earlier keys.
        const key = this.#issue(uid, expires * 1000);
        const path = `/${prefixOf(uid)}${name}`;
        // Whole seconds, rounded down, so the link never outlasts its key.
        const until = Math.floor(key.expiresAt / 1000);
        // This text must equal, byte for byte, what `sign` in store-signature builds for a GET
        // without content headers. That is why the path is unencoded here and the token stands in
        // the resource.
        const resource = `/${bucketName}${path}?security-token=${key.token}`;
        const signature = createHmac("sha1", key.secret)
          .update(`GET\n\n\n${until}\n${resource}`)
          .digest("base64");
        // Encoded segment by segment, so slashes keep dividing the path while a "?" or "#" in a
        // name stays part of it.
        const url = new URL(path.split("/").map(encodeURIComponent).join("/"), this.#endpoint);
        url.search = new URLSearchParams({
          OSSAccessKeyId: key.id,
          Expires: String(until),
          Signature: signature,
          "security-token": key.token,
        }).toString();
        return { json: { success: true, data: { url } } };
      },
    };
  }

  #issue(uid: string, lifetimeMs: number): IssuedKey {
    const now = this.#clock.now();
    // Ended keys are swept out whenever a new one is made, so no timer is needed.
    for (const [id, { expiresAt }] of this.#keys) if (expiresAt < now) this.#keys.delete(id);
    const [secret = "", token = ""] = [0, 0].map(() => randomBytes(24).toString("hex"));
    const key = { id: `STS.${randomUUID()}`, secret, token, uid, expiresAt: now + lifetimeMs };
    this.#keys.set(key.id, key);
    return key;
  }
}

/**
 * The closing slash matters for the prefix test in `check`: without it the user "al" would also
 * reach the objects of "alex".
 */
const prefixOf = (uid: string) => `users/${uid}/`;
