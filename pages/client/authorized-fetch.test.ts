import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { authorizedFetch } from "./authorized-fetch";
import { rewriteToBridge } from "./bridge-rewriter";
import { replaceDeployment } from "./deployment";
import { backendEndpoints, setBackendEndpoints } from "./endpoints";
import { RequestError } from "./request-error";
import { fetchUserSummaries } from "./user-summaries";

const tokenSlot = Symbol.for("%NZTKO-Fmuks%");
const fetched = vi.fn<typeof fetch>();
let restoreDeployment: () => void;

beforeEach(() => {
  vi.stubGlobal("fetch", fetched.mockReset());
  restoreDeployment = replaceDeployment({
    endpoints: {
      DEV: { apiURL: "http://dev.test", bridgeHostname: "" },
      PROD: { apiURL: "https://api.cloud.test", bridgeHostname: "bridge.test" },
    },
    productionDomain: "cloud.test",
  });
});
afterEach(() => {
  restoreDeployment();
});

test.each<{ name: string; options: RequestInit; token?: string; headers: object }>([
  { name: "a plain read", options: {}, headers: {} },
  {
    name: "a write",
    options: { method: "post" },
    token: undefined,
    headers: { "content-type": "application/json" },
  },
  {
    name: "a write of another type",
    options: { method: "PUT", headers: { "Content-Type": "text/plain" } },
    token: "secret",
    headers: { "content-type": "text/plain", authorization: "Bearer secret" },
  },
  {
    name: "a caller with an authorization of its own",
    options: { method: "DELETE", headers: { Authorization: "own" }, credentials: "omit" },
    token: "secret",
    headers: { authorization: "own" },
  },
])("$name carries the right headers", async ({ options, token, headers }) => {
  vi.stubGlobal(tokenSlot as unknown as string, token);
  fetched.mockResolvedValueOnce(new Response());
  await authorizedFetch("http://x.test/a", options);
  const [url, sent] = fetched.mock.calls[0]!;
  expect(url).toBe("http://x.test/a");
  expect(sent).toMatchObject({
    ...options,
    mode: "cors",
    credentials: "include",
    headers: expect.anything(),
  });
  expect(Object.fromEntries(sent!.headers as Headers)).toEqual(headers);
});

test("every holder of the endpoints sees the switch of tables", () => {
  const held = backendEndpoints;
  setBackendEndpoints(true);
  expect(held.apiURL).toBe("http://dev.test");
  setBackendEndpoints();
  expect(held.apiURL).toBe("https://api.cloud.test");
});

test.each([
  [
    "https://api.cloud.test:8443/v1?a=b",
    "https://bridge.test:8443/v1?a=b&x_zavik_target=api.cloud.test%3A8443",
  ],
  [new URL("https://api.cloud.test/v1"), "https://bridge.test/v1?x_zavik_target=api.cloud.test"],
  ["https://api.other.test/v1", "https://api.other.test/v1"],
  ["https://notcloud.test/", "https://notcloud.test/"],
  ["/relative", "/relative"],
])("the bridge turns %s into %s", (address, rewritten) => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  expect(rewriteToBridge(address)).toBe(rewritten);
});

test("users are asked for together and once, and again only when nothing was known", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const known = (...ids: string[]) => Response.json(Object.fromEntries(ids.map((uid) => [uid, { uid }])));
  const many = Array.from({ length: 150 }, (_, index) => `many-${index}`);
  fetched
    .mockResolvedValueOnce(new Response("not today", { status: 403 }))
    .mockResolvedValueOnce(known("a", "b&c"))
    .mockResolvedValueOnce(known("d"))
    .mockResolvedValueOnce(known(...many));
  expect(await fetchUserSummaries([])).toEqual({});
  expect(await fetchUserSummaries(["a"])).toEqual({});
  const answers = [fetchUserSummaries(["a", "b&c", "constructor"]), fetchUserSummaries(["a", "d"])];
  expect((await Promise.all(answers)).map((summaries) => Object.keys(summaries))).toEqual([
    ["a", "b&c"],
    ["a", "d"],
  ]);
  expect(Object.keys(await fetchUserSummaries(many))).toEqual(many);
  expect(fetched.mock.calls.slice(0, 3).map(([url]) => (url as string).split("?")[1])).toEqual([
    "user_ids=a",
    "user_ids=a&user_ids=b%26c&user_ids=constructor",
    "user_ids=d",
  ]);
  expect(log).toHaveBeenCalledWith("Failed to fetch user summaries:", expect.any(RequestError));
});
