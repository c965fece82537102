/*
 * Runs both ways of uploading against a service and a store that live in memory. One function
 * answers everything, whether it is reached by `fetch` or by the XMLHttpRequest class that wraps
 * it, and it notes each request by the last piece of its address. A test hands in faults under
 * those names, uploads the same 12 bytes in parts of 5, 5 and 2, and then looks at the requests,
 * the bytes that came, the percentages told and the pauses taken.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { replaceDeployment } from "../deployment";
import { detectPaymentRequired } from "../payment-required";
import { uploadFile } from "./upload-file";
import { uploadInputFile } from "./upload-input-file";

const file = new Blob(["abcdefghijkl"]);
const partSize = 5;

/** What an address answers to its first requests; after them, and elsewhere, all goes well. */
type Faults = Readonly<Record<string, readonly (() => Response | Promise<Response>)[]>>;

/** The upload service and its store. Answers the names of the requests in their order, and each part's bytes. */
function startService(faults: Faults = {}) {
  const requests: string[] = [];
  const parts = new Map<number, string>();
  // The lists are copied because answering takes entries off them, and the tables of the tests
  // should stay as they are.
  const waiting = new Map(Object.entries(faults).map(([name, answers]) => [name, [...answers]]));
  const serve = async (url: string, { body, signal }: RequestInit): Promise<Response> => {
    const name = url.split("/").at(-1)!;
    // Noted before the abort check and the faults, so a try that fails is counted like one that
    // succeeds.
    requests.push(name);
    signal?.throwIfAborted();
    const fault = waiting.get(name)?.shift();
    if (fault) return fault();
    if (url.startsWith("https://store.test")) {
      parts.set(Number(name), await (body as Blob).text());
      // The store gives no tag under an untagged address, as `init` hands them out. Such an upload
      // gets through only because uploadInputFile sets `needsTags` to false.
      return new Response(null, { headers: url.includes("untagged") ? {} : { ETag: `"tag${name}"` } });
    }
    const input = JSON.parse((body as string | undefined) ?? "{}") as Record<string, unknown>;
    const data = {
      init: {
        upload_id: "a/b",
        part_size: partSize,
        total_parts: 3,
        presigned_urls: Object.fromEntries(
          [1, 2, 3].map((number) => [number, `https://store.test/untagged/${number}`]),
        ),
      },
      url: { url: `https://files.test/${url.split("/").at(-2)}` },
      "create-multipart-upload": { uploadID: "u", key: "k", partSize, totalParts: 3 },
      "generate-presigned-urls": [3, 1, 2].map((partNumber) => {
        // The addresses come in the order 3, 1, 2, so a sender that went by place instead of by
        // `partNumber` would put the bytes of part 1 under 3.
        return { partNumber, uploadURL: `https://store.test/${partNumber}` };
      }),
      "complete-multipart-upload": { downloadURL: `https://files.test/${JSON.stringify(input["parts"])}` },
    }[name];
    return Response.json({ data });
  };
  vi.stubGlobal("fetch", serve);
  // sendTelling looks for this global each time it is called. With it in place the parts go
  // through the class and report progress; without it they would go through `fetch` and tell
  // nothing on the way.
  vi.stubGlobal("XMLHttpRequest", requestsOver(serve));
  return { requests, parts };
}

/** What sends the parts where somebody follows them: half of a part's bytes are on their way before it is answered. */
function requestsOver(serve: (url: string, init: RequestInit) => Promise<Response>) {
  return class {
    readonly upload: { onprogress?: (event: { readonly loaded: number }) => void } = {};
    onload?: () => void;
    onerror?: () => void;
    onabort?: () => void;
    onloadend?: () => void;
    status = 0;
    statusText = "";
    responseText = "";
    #url = "";
    #headers = "";
    readonly #aborting = new AbortController();

    open(_method: string, url: string): void {
      this.#url = url;
    }
    setRequestHeader(): void {}
    getAllResponseHeaders = () => this.#headers;
    abort(): void {
      this.#aborting.abort();
    }
    async send(body: Blob): Promise<void> {
      // Rounded down, so a part of 5 bytes first tells 2, and the last part of 2 bytes tells 1.
      this.upload.onprogress?.({ loaded: Math.floor(body.size / 2) });
      try {
        const answer = await serve(this.#url, { body, signal: this.#aborting.signal });
        ({ status: this.status, statusText: this.statusText } = answer);
        // One line for each header, ended by CRLF, which is the form that sendTelling takes apart
        // again. The ETag reaches sendParts this way, so status and headers must be set before
        // `onload` is called.
        this.#headers = Array.from(answer.headers, ([name, value]) => `${name}: ${value}\r\n`).join("");
        this.onload?.();
      } catch {
        // An aborted request must not look like a broken connection: `onabort` rejects with the
        // signal's reason, `onerror` with a TypeError.
        if (this.#aborting.signal.aborted) this.onabort?.();
        else this.onerror?.();
      }
      this.onloadend?.();
    }
  };
}

/**
 * Gives a function that builds a new Response each time, since a body can be read only once and
 * one refusal may be used for several tries.
 */
const refuse = (status: number, body?: object) => () => Response.json(body ?? null, { status });
const breakOff = () => Promise.reject(new TypeError("Failed to fetch"));

let restoreDeployment: () => void;
beforeEach(() => {
  restoreDeployment = replaceDeployment({ endpoints: { PROD: { merixApiURL: "https://tools.test" } } });
});
afterEach(() => {
  restoreDeployment();
});

test("a file arrives whole, also when requests fail for a while", async () => {
  const { parts } = startService({
    "create-multipart-upload": [refuse(503), breakOff],
    2: [breakOff, refuse(500), refuse(429)],
  });
  const pauses: number[] = [];
  const progress: number[] = [];
  const url = await uploadFile(file, "letters.txt", {
    sleep: async (ms) => void pauses.push(ms),
    onProgress: (percent) => progress.push(percent),
  });
  expect([1, 2, 3].map((number) => parts.get(number))).toEqual(["abcde", "fghij", "kl"]);
  const tags = [1, 2, 3].map((partNumber) => ({ partNumber, etag: `tag${partNumber}` }));
  // The service puts the parts it was given into the address. This shows that they are sorted by
  // number, although part 2 needed four tries, and that the quotes around the tags are gone.
  expect(url).toBe(`https://files.test/${JSON.stringify(tags)}`);
  // uploadFile stops at 99 even when all bytes are out, because the file can't be read before the
  // last request has succeeded.
  expect(progress.at(-1)).toBe(99);
  // The first two pauses belong to the creation, the other three to part 2. Each request starts
  // again at 600 and doubles from there.
  expect(pauses).toEqual([600, 1200, 600, 1200, 2400]);
});

test("a file for a run can be read once all its parts have come", async () => {
  const { requests, parts } = startService();
  const progress: number[] = [];
  const input = new File([file], "letters.tar.gz");
  const url = await uploadInputFile(input, { onProgress: (percent) => progress.push(percent) });
  // The id "a/b" has to be encoded to stay one piece of the path. With a bare slash the service
  // would see only "b" before "url".
  expect(url).toBe("https://files.test/a%2Fb");
  expect([1, 2, 3].map((number) => parts.get(number))).toEqual(["abcde", "fghij", "kl"]);
  expect([progress[0], progress.at(-1)]).toEqual([16, 100]); // 2 of 12 bytes, before any part has arrived
  // The address is asked for after all parts are in, and 100 is told only once it has come.
  expect(requests.at(-1)).toBe("url");
});

test.each<{ name: string; faults: Faults; message: string; asked: string; times: number }>([
  {
    name: "a service that stays away",
    faults: { "complete-multipart-upload": Array(9).fill(refuse(503, { message: "Busy" })) },
    message: "Failed to complete multipart upload: Busy",
    asked: "complete-multipart-upload",
    times: 3,
  },
  {
    name: "an answer that is none",
    faults: { "generate-presigned-urls": [() => new Response("<html>")] },
    message: "Failed to generate presigned URLs: Upload request returned non-JSON or empty body",
    asked: "generate-presigned-urls",
    times: 1,
  },
  {
    name: "an answer that doesn't tell how many parts it wants",
    faults: { "create-multipart-upload": [refuse(200, { data: { uploadID: "u", key: "k", partSize } })] },
    message: "Failed to create multipart upload: Upload request returned non-JSON or empty body",
    asked: "create-multipart-upload",
    times: 1,
  },
  {
    name: "a refusal within a success",
    faults: { "create-multipart-upload": [refuse(200, { success: false, message: "Too large" })] },
    message: "Failed to create multipart upload: Too large",
    asked: "create-multipart-upload",
    times: 1,
  },
  {
    name: "a part that is refused",
    faults: { 1: [() => new Response(null, { status: 403, statusText: "Forbidden" })] },
    message: "Upload part failed: 403 Forbidden",
    asked: "1",
    times: 1,
  },
])("$name ends the upload", async ({ faults, message, asked, times }) => {
  const { requests } = startService(faults);
  // The sleep returns at once, so the repeated tries cost the test no time.
  await expect(uploadFile(file, "letters", { sleep: async () => {} })).rejects.toThrow(message);
  // The count tells what is worth another try: a 503 is asked for three times, which is all that
  // uploadFile allows, though nine refusals are ready. A 403 or an answer that can't be used is
  // asked for once.
  expect(requests.filter((name) => name === asked)).toHaveLength(times);
});

test("a refusal for lack of credit is told from others, and not asked for again", async () => {
  const { requests } = startService({
    "create-multipart-upload": [refuse(402, { message: "Top up first", code: "NO_CREDIT" })],
  });
  const error: unknown = await uploadFile(file, "letters").catch((reason: unknown) => reason);
  // uploadFile wraps the error to say which step failed, so status and code have to survive the
  // wrapping for this to be detected.
  expect(detectPaymentRequired(error)).toMatchObject({ status: 402, code: "NO_CREDIT" });
  expect(requests).toHaveLength(1);
});

test("an upload that is aborted asks for nothing more", async () => {
  const user = new AbortController();
  const { requests } = startService({
    1: [
      () => {
        // Aborts while part 1 is being answered, so the failure on the next line arrives at a
        // request that is already aborted.
        user.abort();
        return breakOff();
      },
    ],
  });
  await expect(uploadFile(file, "letters", { signal: user.signal })).rejects.toThrow("aborted");
  expect(requests).not.toContain("complete-multipart-upload");
});
