import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { anythingOf } from "#/base/read-fields";
import { billingPageUrl } from "./billing-page-url";
import { consoleRequest } from "./console-request";
import { replaceDeployment } from "./deployment";
import { detectPaymentRequired } from "./payment-required";
import { buildSubscriptionCheckoutUrl } from "./subscription-checkout";

let restoreDeployment: () => void;

beforeEach(() => {
  restoreDeployment = replaceDeployment({
    endpoints: {
      PROD: { consoleServerURL: "https://server.test", consoleURL: "https://console.cloud.test:81" },
    },
  });
});
afterEach(() => {
  restoreDeployment();
});

const answer = (status: number, body: unknown, statusText = "") =>
  new Response(typeof body === "string" ? body : JSON.stringify(body), { status, statusText });

test.each([
  [answer(200, { success: true, data: null }), null],
  [answer(200, { success: false, message: "Not now" }), "200 Not now"],
  [answer(200, { success: false, data: 1, message: 5 }), "200 Request failed"],
  [answer(200, { no: "envelope" }), { no: "envelope" }],
  [answer(200, ""), "200 Empty response"],
  [answer(200, "<html>"), "200 Empty response"],
  [answer(404, { success: false, data: null, message: "" }), "404 Request failed with status 404"],
  [answer(500, "out of order"), "500 out of order"],
  [answer(500, "", "Server Error"), "500 Server Error"],
  [answer(500, ""), "500 Request failed with status 500"],
])("console answer %#", async (response, expected) => {
  vi.stubGlobal("fetch", async () => response);
  const result = await consoleRequest("https://server.test/x", anythingOf).catch(
    (error: { status: number; message: string }) => `${error.status} ${error.message}`,
  );
  expect(result).toEqual(expected);
});

test.each([
  ["INSUFFICIENT_CREDITS: Top up first", { code: "INSUFFICIENT_CREDITS", message: "Top up first" }],
  ["Error: answered HTTP 402", { code: "Error", message: "answered HTTP 402" }],
  ["INSUFFICIENT_CREDITS: one\ntwo", undefined],
  ["INSUFFICIENT_CREDITS:\n one", { code: "INSUFFICIENT_CREDITS", message: "one" }],
  ['{"code":"payment_required"}', { code: "payment_required", message: "payment_required" }],
  ['{"code":"Payment_Required","message":"no"}', undefined],
  ['GATEWAY: {"error":"no","status":"402"}', { code: "GATEWAY", message: "no", status: 402 }],
  [Object.assign(new Error("no"), { status: "402" }), { message: "no", status: 402 }],
  [new Error("INSUFFICIENT_BALANCE: no"), undefined],
  [new Error("余额不足"), { message: "余额不足" }],
  [
    { status: 402, at: 1 },
    { message: '{"status":402,"at":1}', status: 402 },
  ],
  [{ statusText: "Payment Required", code: 5 }, { message: "Payment Required" }],
  [402, undefined],
  [undefined, undefined],
])("payment required in %o: %o", (failure, payload) => {
  expect(detectPaymentRequired(failure)).toStrictEqual(payload);
});

test.each([
  [undefined, "https://chat.cloud.test:81/billing"],
  ["app://zavik-ai/chat", "https://chat.cloud.test:81/billing"],
  ["/billing", "https://chat.cloud.test:81/billing"],
  ["https://web.test/a?b=c", "https://web.test/a?b=c"],
])("a checkout of %s returns to %s", (address, page) => {
  expect(billingPageUrl(address)).toBe(page);
});

test("the desktop's own page is no address for a browser, whatever its scheme", async () => {
  vi.stubGlobal("desktopShell", {});
  vi.stubGlobal("navigator", { platform: "Linux" });
  vi.stubGlobal("navigator", { platform: "Win32" });
  vi.stubGlobal("location", new URL("http://zavik-ai.localhost/chat"));
  vi.resetModules();
  const desktop = await import("./billing-page-url");
  const { replaceDeployment: replace } = await import("./deployment");
  const restore = replace({ endpoints: { PROD: { consoleURL: "https://console.cloud.test" } } });
  expect(desktop.billingPageUrl("http://zavik-ai.localhost/billing")).toBe("https://chat.cloud.test/billing");
  restore();
  vi.resetModules(); // the next test runs outside the desktop application again
});

test("a checkout carries its attribution in a fixed order", () => {
  const url = buildSubscriptionCheckoutUrl(
    { clientPlatform: "web", plan: "ai_pro", redirect: "https://web.test/chat", userId: "u&1" },
    {
      cookie: "_ga=GA1.1.123.456; _gcl_aw=GCL.1.click=%20id; _ga_X=GS1.1.1700000000.5; =x; broken=%",
      currentUrl: "https://web.test/billing?wbraid=w&gclid=",
    },
  );
  expect(url.split("?")[0]).toBe("https://server.test/api/user/subscriptions/page");
  expect([...new URL(url).searchParams]).toEqual([
    ["payment_type", "subscription"],
    ["redirect", "https://web.test/chat"],
    ["source_page", "https://web.test/billing?wbraid=w&gclid="],
    ["client_platform", "web"],
    ["plan", "ai_pro"],
    ["user_id", "u&1"],
    ["gclid", "click= id"],
    ["wbraid", "w"],
    ["ga_client_id", "123.456"],
    ["ga_session_id", "1700000000"],
  ]);
});
