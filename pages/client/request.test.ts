/*
 * Sends requests through `fetchJson` and `fetchDone` to a stubbed `fetch`, and checks what the
 * caller gets and, for the table of reads and writes, how often each is sent. The stub and the
 * fake clock are shared: they are set up anew before each test, so that pauses and time limits
 * pass without real waiting. The small functions at the top play services that are busy, cut off,
 * silent or slow.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { anythingOf } from "#/base/read-fields";
import { ConnectionError } from "./connection-error";
import { replaceDeployment } from "./deployment";
import { fetchDone, fetchJson, type RequestOptions } from "./request";

const fetched = vi.fn<typeof fetch>();
let restore: () => void;

beforeEach(() => {
  restore = replaceDeployment({});
  vi.useFakeTimers();
  // The reset also drops answers that an earlier test queued but never used, and sets the count of
  // calls back to zero.
  vi.stubGlobal("fetch", fetched.mockReset());
});
afterEach(() => {
  restore();
});

const busy = async () => new Response("busy", { status: 503 });
const cutOff = () => Promise.reject(new TypeError("Failed to fetch"));
const silent: typeof fetch = (_, { signal } = {}) =>
  new Promise((_resolve, reject) => {
    // This promise settles only by the signal, so a test that uses it ends only if the request
    // passes on the time limit or the sender's own signal.
    signal!.addEventListener("abort", () => reject(signal!.reason as Error));
  });
/** A long answer over a slow line. */
const slow = async () => {
  const chunks = ["[", "1", ",", "2", "]"].map((text) => new TextEncoder().encode(text));
  const pull = async (body: ReadableStreamDefaultController) => {
    // Five chunks and the closing take 20 s each, 120 s in all. That is far beyond the limit of 30
    // s, but no single silence reaches it, and each chunk that arrives is reported to the limit.
    await new Promise((resolve) => setTimeout(resolve, 20_000));
    const chunk = chunks.shift();
    if (chunk) body.enqueue(chunk);
    else body.close();
  };
  return new Response(new ReadableStream({ pull }));
};

// The sign-in page is sent for once, although a `ConnectionError` counts as passing: `fetchJson`
// parses the text only after the retries are over.
test.each<{ name: string; answers: (typeof fetch)[]; options?: RequestOptions; ends: unknown; sent: number }>(
  [
    { name: "a read that is cut off", answers: [cutOff], ends: "fine", sent: 2 },
    { name: "a read from a busy service", answers: [busy], ends: "fine", sent: 2 },
    { name: "a read that gets no answer", answers: [silent], ends: "fine", sent: 2 },
    {
      name: "a read that never gets one",
      answers: [silent, silent],
      ends: "The service doesn't answer",
      sent: 2,
    },
    { name: "a read of much over a slow line", answers: [slow], ends: [1, 2], sent: 1 },
    {
      name: "a read that is refused",
      answers: [async () => new Response("gone", { status: 404 })],
      ends: "Request failed with status 404: gone",
      sent: 1,
    },
    {
      name: "a read that a network's sign-in page answers",
      answers: [async () => new Response("<!doctype html>")],
      ends: "Something else than the service has answered",
      sent: 1,
    },
    {
      name: "a read with a body",
      answers: [busy],
      options: { method: "POST", onlyReads: true },
      ends: "fine",
      sent: 2,
    },
    {
      name: "a write",
      answers: [busy],
      options: { method: "POST" },
      ends: "Request failed with status 503: busy",
      sent: 1,
    },
  ],
)("$name is sent $sent times", async ({ answers, options, ends, sent }) => {
  for (const answer of answers) fetched.mockImplementationOnce(answer);
  // Whatever is sent after the queued answers gets "fine", so a write that was wrongly repeated
  // would show up in its result too.
  fetched.mockImplementation(async () => Response.json("fine"));
  // The failure becomes its message at once, so that no rejection stays unhandled while the timers
  // run.
  const result = fetchJson("http://x.test", anythingOf, options).catch((error: Error) => error.message);
  await vi.runAllTimersAsync();
  expect(await result).toEqual(ends);
  expect(fetched).toHaveBeenCalledTimes(sent);
});

test("a write waits for as long as it takes, and its sender can end it", async () => {
  fetched.mockImplementation(silent);
  const sender = new AbortController();
  const ended = vi.fn();
  void fetchJson("http://x.test", anythingOf, { method: "POST", signal: sender.signal }).catch(ended);
  // An hour is 120 times the patience for reads; a write gets no such limit.
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(ended).not.toHaveBeenCalled();
  sender.abort(new Error("enough"));
  await vi.runAllTimersAsync();
  expect(ended).toHaveBeenCalledExactlyOnceWith(new Error("enough"));
});

// Only a text that starts with `<` or `{` is parsed: "OK" and an empty body pass unread, while the
// page fails as JSON.
test.each<[string, string | null, RegExp | undefined]>([
  ["nothing", null, undefined],
  ["a word", "OK", undefined],
  ["a record", '{"success":true}', undefined],
  ["that it wasn't done", '{"success":false,"message":"Too many"}', /Too many/],
  ["a network's sign-in page", "<!doctype html>", /Something else/],
])("a change that answers %s", async (_, body, failure) => {
  fetched.mockResolvedValueOnce(new Response(body));
  const done = fetchDone("http://x.test", { method: "POST" });
  await (failure ? expect(done).rejects.toThrow(failure) : expect(done).resolves.toBeUndefined());
});

test("an answer that breaks off tells its status, and none at all that there is no connection", async () => {
  // The status is known before the body breaks, so the status text stands in for the text that
  // can't be read.
  const broken = new ReadableStream({ pull: (body) => body.error(new Error("cut off")) });
  fetched.mockResolvedValueOnce(new Response(broken, { status: 502, statusText: "Bad Gateway" }));
  const write = { method: "POST" };
  await expect(fetchJson("http://x.test", anythingOf, write)).rejects.toMatchObject({
    message: "Request failed with status 502: Bad Gateway",
    status: 502,
  });
  fetched.mockImplementationOnce(cutOff);
  await expect(fetchJson("http://x.test", anythingOf, write)).rejects.toThrow(ConnectionError);
});
