/*
 * Turns requests of the object storage protocol into calls on a `Bucket` and its results into XML.
 * A request without a key lists objects or deletes several; one with a key reads, stores, copies
 * or deletes that object, or works on an upload in parts when `uploadId` is given. Each key or
 * prefix passes the grants before it is used. Errors meant for the client are thrown as
 * `HttpError` and become an XML document at the end of the path.
 */
import { answerFile } from "../http/files";
import { HttpError } from "../http/http-error";
import type { CloudRequest, CloudResponse, CloudService } from "../service";
import type { Bucket } from "./bucket";
import type { StorageGrants } from "./storage-grants";
import { StoreRefusal } from "./store-refusal";

/**
 * Serves a bucket by the protocol of object storage, which answers in XML. The bucket has a host of its own; what is asked
 * of the plain address goes to the service behind it.
 */
export function createBucketService(
  bucket: Bucket,
  grants: StorageGrants,
  behind: CloudService,
): CloudService {
  const answer = async (request: CloudRequest): Promise<CloudResponse> => {
    const key = decodeURIComponent(request.path.slice(1));
    const { query, headers } = request;
    const mayUse = grants.check(request);
    // Gives the key back, so the check can stand right where the key is used.
    const use = (used: string) => {
      if (!mayUse(used)) throw new HttpError(403, `The key doesn't open "${used}"`, "AccessDenied");
      return used;
    };
    const type = headers["content-type"] ?? "application/octet-stream";
    const upload = query.get("uploadId");

    if (key === "" && request.method === "GET") {
      // A listing is checked by the prefix it asks for, and without one by the empty prefix.
      use(query.get("prefix") ?? "");
      return xml("ListBucketResult", listing(bucket, query));
    }
    if (key === "" && request.method === "POST" && query.has("delete")) {
      const keys = textsOf("Key", (await request.bytes()).toString());
      // A key that holds nothing is reported as deleted as well.
      for (const each of keys) bucket.objects.delete(use(each));
      return xml("DeleteResult", keys.map((each) => tag("Deleted", text("Key", each))).join(""));
    }
    use(key);
    // Looked at when an upload in parts begins and again when it is completed, because the key may
    // have been taken in between.
    const isNew = headers["x-oss-forbid-overwrite"] === "true";
    switch (request.method) {
      case "GET":
        return answerObject(request, bucket, key);
      case "POST": {
        if (upload === null) {
          if (isNew) bucket.requireNew(key);
          return xml(
            "InitiateMultipartUploadResult",
            text("Key", key) + text("UploadId", bucket.begin(key, type)),
          );
        }
        const body = (await request.bytes()).toString();
        const tags = textsOf("ETag", body);
        // Numbers and tags are paired by their order in the body. A part without a tag gets
        // undefined, which `complete` refuses.
        const parts = textsOf("PartNumber", body).map((number, index) => ({ number, tag: tags[index] }));
        const { etag } = await bucket.complete(upload, parts, isNew);
        return xml("CompleteMultipartUploadResult", text("Key", key) + text("ETag", `"${etag}"`));
      }
      case "PUT": {
        const source = headers["x-oss-copy-source"];
        if (typeof source === "string") {
          // The source names the bucket first: `/bucket/docs/a.txt` splits into an empty piece,
          // `bucket`, `docs` and `a.txt`, and the key is `docs/a.txt`. It needs a grant as the
          // target does.
          const [, , ...from] = decodeURIComponent(source).split("/");
          const { etag } = bucket.copy(use(from.join("/")), key, isNew);
          return xml("CopyObjectResult", text("ETag", `"${etag}"`));
        }
        const bytes = await request.bytes();
        const etag =
          upload === null
            ? (await bucket.put(key, type, bytes, isNew)).etag
            : await bucket.putPart(upload, query.get("partNumber") ?? "", bytes);
        return { headers: { etag: `"${etag}"` } };
      }
      case "DELETE":
        // With an `uploadId` it is the unfinished upload that goes; an object stored under the key
        // stays.
        if (upload === null) bucket.objects.delete(key);
        else await bucket.abandon(upload);
        return { status: 204 };
      default:
        throw new HttpError(405, `Nothing is done by ${request.method}`, "MethodNotAllowed");
    }
  };
  return {
    name: behind.name,
    handle: (request) => {
      // A request without a host header counts as one for the bucket.
      if (request.headers.host?.startsWith("127.")) return behind.handle(request);
      return answer(request).catch((error: unknown) => {
        if (!(error instanceof HttpError)) throw error;
        const { status, code = "", message } = error;
        const fields = { Code: code, Message: message, ...(error instanceof StoreRefusal && error.details) };
        const content = Object.entries(fields).map(([name, value]) => text(name, value));
        // The status comes after the spread answer, so the client gets the error's own. Errors of
        // other kinds are thrown on above.
        return { ...xml("Error", content.join("")), status };
      });
    },
  };
}

/**
 * An unknown key fails in `find` before a file is touched. The object's headers come after those
 * of the file's answer and win over them; the client may choose the disposition in the query.
 */
async function answerObject(request: CloudRequest, bucket: Bucket, key: string): Promise<CloudResponse> {
  const object = bucket.find(key);
  const answer = await answerFile(bucket.pathOf(object), request, object.type);
  const disposition = request.query.get("response-content-disposition");
  return {
    ...answer,
    headers: {
      ...answer.headers,
      etag: `"${object.etag}"`,
      "last-modified": new Date(object.changedAt).toUTCString(),
      ...(disposition && { "content-disposition": disposition }),
    },
  };
}

function listing(bucket: Bucket, query: URLSearchParams): string {
  const [prefix = "", delimiter = "", marker = ""] = ["prefix", "delimiter", "marker"].map(
    (name) => query.get(name) ?? "",
  );
  // With three names and `max-keys` 2, `next` is the second name. The client sends it back as
  // `marker`, and the next page starts with the name after it.
  const { entries, next } = bucket.list(prefix, delimiter, marker, Number(query.get("max-keys") ?? 100));
  const rows = entries.map(([name, object]) => {
    // Entries without an object are shared beginnings: with the delimiter `/`, the keys `a/1` and
    // `a/2` give one prefix `a/`.
    if (!object) return tag("CommonPrefixes", text("Prefix", name));
    return tag(
      "Contents",
      text("Key", name) +
        text("LastModified", new Date(object.changedAt).toISOString()) +
        text("ETag", `"${object.etag}"`) +
        text("Size", String(object.size)) +
        tag("Owner", text("ID", "0")),
    );
  });
  const more = next === undefined ? "" : text("NextMarker", next);
  return text("IsTruncated", String(next !== undefined)) + more + rows.join("");
}

function xml(name: string, content: string): CloudResponse {
  const body = `<?xml version="1.0" encoding="UTF-8"?>${tag(name, content)}`;
  return { headers: { "content-type": "application/xml" }, body };
}

/**
 * Takes the content as it is, so that tags can be nested; plain values have to go through `text`,
 * or a `<` in a key would break the document.
 */
const tag = (name: string, content: string) => `<${name}>${content}</${name}>`;

const characters = { "&": "&amp;", "<": "&lt;", ">": "&gt;" } as const;

function text(name: string, value: string): string {
  return tag(
    name,
    value.replaceAll(/[&<>]/g, (character) => characters[character as keyof typeof characters]),
  );
}

/** What stands in all tags of a name. */
function textsOf(name: string, body: string): string[] {
  const references = { "&lt;": "<", "&gt;": ">", "&quot;": '"', "&#39;": "'", "&amp;": "&" };
  // All references are replaced in one pass, so `&amp;lt;` becomes `&lt;` and not `<`. Unknown
  // ones stay as they are. Tags arrive with their quotation marks restored, as `complete` compares
  // them.
  return [...body.matchAll(new RegExp(`<${name}>(.*?)</${name}>`, "gs"))].map(([, content = ""]) =>
    content.replaceAll(/&\w+;|&#39;/g, (found) => references[found as keyof typeof references] ?? found),
  );
}
