/*
 * Tests a whole cloud from outside, over real HTTP on this machine. Each test starts a cloud of
 * its own, so none depends on what another left behind; most then sign in on the web page and pass
 * the cookie on to the services. Where an answer has to go wrong, or files have to exist
 * beforehand, the test arranges it through the cloud's control service.
 */
import { once } from "node:events";
import http from "node:http";
import { expect, test } from "vitest";
import { startTestCloud, temporaryFolder } from "./test-cloud";
import { cookieHeader, signInTo } from "./test-sign-in";

const pageOrigin = "app://zavik-ai";

test("a client's page signs in with an id that works once, and its cookies reach every service", async () => {
  const { api, page } = await startedCloud();
  const browser = await signInTo(page);
  // The id is made for the session of the browser, and the client's page then trades it for
  // cookies of its own.
  const { authID } = await json(`${api}/v1/auth/auth_id`, { headers: { cookie: browser } });

  // Both calls send the same id, so the second one shows that the first has used it up.
  const exchange = () => post(`${api}/v1/auth/auth_id`, { authID }, { origin: pageOrigin });
  const exchanged = await exchange();
  expect(exchanged.headers.get("access-control-allow-origin")).toBe(pageOrigin);
  expect(exchanged.headers.get("access-control-allow-credentials")).toBe("true");
  const cookies = exchanged.headers.getSetCookie();
  expect(cookies.map((cookie) => cookie.split("=")[0])).toEqual(["zavik-token", "zavik-signed-in"]);
  // Four digits or more mean that the cookies last at least 1000 seconds. The client's page has
  // another origin than the services, so its cookies need SameSite=None, which browsers accept
  // only together with Secure.
  for (const cookie of cookies) expect(cookie).toMatch(/Max-Age=\d{4,}; SameSite=None; Secure/);
  expect((await exchange()).status).toBe(401);

  // The browser's session is another one: it stays when the client signs out.
  await post(`${api}/v1/auth/logout`, {}, { cookie: cookieHeader(exchanged) });
  const profile = (cookie: string) => fetch(`${api}/v1/users/profile`, { headers: { cookie } });
  expect((await profile(cookieHeader(exchanged))).status).toBe(401);
  expect((await profile(browser)).status).toBe(200);
});

// The last origin is on this machine too, but at a port that is not the cloud's: a local address
// alone gives no access.
test.each(["null", "http://evil.example", "http://127.0.0.1:1"])(
  "a page of %s can neither read answers nor change anything",
  async (origin) => {
    const { api, page } = await startedCloud();
    // The cookie is a valid one, so the origin alone decides the outcome.
    const headers = { origin, cookie: await signInTo(page) };
    const read = await fetch(`${api}/v1/users/profile`, { headers });
    expect(read.headers.get("access-control-allow-origin")).toBeNull();
    expect((await post(`${api}/v1/auth/logout`, {}, headers)).status).toBe(403);
  },
);

// Names that merely begin like a local one are refused. Real local names pass with any port, even
// one that no service listens on.
test.each([
  ["evil.example", 403],
  ["127.0.0.1.evil.example", 403],
  ["localhost.evil.example:1", 403],
  ["localhost:1", 200],
  ["files.localhost:1", 200],
])("a site that has bound its name %s to this machine finds no service: %i", async (host, status) => {
  const { controlURL, settings } = await startTestCloud();
  const ask = async (address: string, method: string) => {
    // The connection still goes to the cloud's own address; only the Host header carries the other
    // name.
    const asked = http.request(address, { method, headers: { host } }).end(method === "POST" ? "{}" : "");
    const [answer] = (await once(asked, "response")) as [http.IncomingMessage];
    // The body is of no interest, but it has to be drained for the connection to be released.
    return answer.resume().statusCode;
  };
  expect(await ask(`${controlURL}/faults/answer`, "POST")).toBe(status);
  expect(await ask(`${settings.webAppURL}/sign-in`, "GET")).toBe(status);
});

test("what was answered is there after a kill, and each user finds their own", async () => {
  const folder = temporaryFolder();
  const killed = await startedCloud(folder);
  const [alex, linxiao] = [await signInTo(killed.page, "alex"), await signInTo(killed.page, "linxiao")];
  const task = { type: "applet", appletID: "poster" };
  // Once this answer is here, the task has to be on the disk, whatever the first cloud does next.
  const { taskID } = await (await post(`${killed.tasks}/v3/users/me/tasks`, task, { cookie: alex })).json();

  // The first cloud has had no chance to close.
  const { tasks } = await startedCloud(folder);
  // The cookies come from the first cloud, so the sessions have to outlive it as well.
  const latest = (cookie: string) =>
    json(`${tasks}/v3/users/me/tasks/latest?workloadIDs=poster`, { headers: { cookie } });
  expect(await latest(alex)).toMatchObject([{ taskID }]);
  // Each user starts with a few past tasks, but those are blocks of packages, and none has
  // "poster" as its workload.
  expect(await latest(linxiao)).toEqual([]);
});

test("a fault spoils as many answers as it should, and no preflight", async () => {
  const { api, fault, page } = await startedCloud();
  const cookie = await signInTo(page);
  const setFault = (settings: object) => fault("answer", { path: "/v1/users/*", ...settings });
  const profile = () => fetch(`${api}/v1/users/profile`, { headers: { cookie } });

  // The faults on one path queue up: two answers with 503, then one with changed headers, then one
  // that breaks off. A fault without a number of times spoils a single answer.
  await setFault({ status: 503, times: 2 });
  await setFault({ headers: { "content-type": null, "x-trace": "1" } });
  await setFault({ cutAfter: 10 });
  // If the preflight used up a fault, only one 503 would be left for the next line.
  expect((await fetch(`${api}/v1/users/profile`, { method: "OPTIONS" })).status).toBe(204);
  expect([(await profile()).status, (await profile()).status]).toEqual([503, 503]);
  const changed = await profile();
  expect([changed.status, changed.headers.get("content-type"), changed.headers.get("x-trace")]).toEqual([
    200,
    null,
    "1",
  ]);
  // The status and headers still arrive, so the failure shows only when the body is read.
  await expect(profile().then((response) => response.text())).rejects.toThrow("terminated");
  expect((await profile()).status).toBe(200);

  // Zero times takes back what is still pending, here all nine failures.
  await setFault({ status: 500, times: 9 });
  await setFault({ times: 0 });
  expect((await profile()).status).toBe(200);
});

test("a file that went up in parts comes back whole and in ranges", async () => {
  const { tools, page } = await startedCloud();
  const cookie = await signInTo(page);
  const act = async (action: string, body: object) => {
    const response = await post(`${tools}/v1/file-upload/action/${action}`, body, { cookie });
    return (await response.json()).data;
  };
  // The pattern repeats every 251 bytes, so parts that are swapped, lost or shifted would nearly
  // always show in the comparison.
  const bytes = Buffer.from(Array.from({ length: 1_500_000 }, (_, index) => index % 251));

  const file = { filename: "两 notes.txt", fileSuffix: "txt", fileSize: bytes.length };
  const { uploadID, key, partSize, totalParts } = await act("create-multipart-upload", file);
  expect(totalParts).toBe(2);
  const addresses = await act("generate-presigned-urls", { uploadID, key, partNumbers: [1, 2] });
  const parts = [];
  for (const { partNumber, uploadURL } of addresses) {
    // Part numbers begin at 1: the first part covers the bytes from 0 up to partSize, and the
    // second takes the rest, as subarray stops at the end of the buffer.
    const body = bytes.subarray((partNumber - 1) * partSize, partNumber * partSize);
    const sent = await fetch(uploadURL, { method: "PUT", body });
    parts.push({ partNumber, etag: sent.headers.get("etag")!.replaceAll('"', "") });
  }
  const { downloadURL } = await act("complete-multipart-upload", { uploadID, key, parts });

  const whole = await fetch(downloadURL);
  expect(whole.headers.get("content-type")).toContain("text/plain");
  expect(bytes.equals(Buffer.from(await whole.arrayBuffer()))).toBe(true);
  // A range without a start counts from the end: the last 3 of 1500000 bytes are 1499997 to
  // 1499999, both included.
  const end = await fetch(downloadURL, { headers: { range: "bytes=-3" } });
  expect([end.status, end.headers.get("content-range")]).toEqual([206, "bytes 1499997-1499999/1500000"]);
  expect(Buffer.from(await end.arrayBuffer())).toEqual(bytes.subarray(-3));

  // What a run gets as an input goes a shorter way.
  const input = { file_name: "a", file_extension: "txt", size: 3 };
  // Three bytes fit into part 1, and no call completes the upload before its address is asked for.
  const { data } = await (await post(`${tools}/v1/file-upload/init`, input, { cookie })).json();
  await fetch(data.presigned_urls[1], { method: "PUT", body: "abc" });
  const address = await fetch(`${tools}/v1/file-upload/${data.upload_id}/url`, { headers: { cookie } });
  expect(await (await fetch((await address.json()).data.url)).text()).toBe("abc");
});

test("a signed link opens one file of the user's, and nothing else, until it expires", async () => {
  const { fault, page, console: server } = await startedCloud();
  // Both files exist, so a 403 for b.txt comes from the signature and not from a missing file.
  await fault("user-files", { add: ["a.txt", "b.txt"] });
  const headers = { cookie: await signInTo(page) };
  const sign = async (expires: number): Promise<string> => {
    const input = { method: "GET", key: "a.txt", expires };
    return (await (await post(`${server}/api/sts/signature_url/self`, input, headers)).json()).data.url;
  };
  const link = await sign(60);
  expect(await (await fetch(link)).text()).toBe("This is a.txt.\n");
  // In turn: another file, a later expiry, no signature at all, and a proper link whose time is
  // over before it is fetched.
  const others = [
    link.replace("a.txt", "b.txt"),
    link.replace(/Expires=\d+/, "Expires=99999999999"),
    link.split("?")[0]!,
    await sign(0.001),
  ];
  // The link stands beside its status so that a failed comparison shows which one was let through.
  for (const other of others) expect([other, (await fetch(other)).status]).toEqual([other, 403]);
});

async function startedCloud(folder?: string) {
  const { fault, settings } = await startTestCloud(folder);
  const { apiURL, cloudTaskURL, merixApiURL, consoleServerURL } = settings.endpoints.PROD;
  return {
    fault,
    page: settings.webAppURL,
    api: apiURL,
    tasks: cloudTaskURL,
    tools: merixApiURL,
    console: consoleServerURL,
  };
}

/**
 * No content type is set, so fetch sends the JSON as plain text unless the headers say otherwise.
 */
function post(url: string, body: object, headers?: Record<string, string>): Promise<Response> {
  return fetch(url, { method: "POST", body: JSON.stringify(body), headers });
}

async function json(url: string, init?: RequestInit) {
  return (await fetch(url, init)).json();
}
