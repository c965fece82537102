/*
 * Writes a small folder of pages to the disk and asks `pageFile` for addresses in it, without a
 * shell or a server. The first test looks at body and type, the second at the content policy that
 * comes with them.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { DeploymentSettings } from "#/contracts/deployment";
import { pageFile, type Pages } from "./page-files";

/**
 * The pages lie one level below this folder, so that there is something outside them to reach for.
 */
const parent = mkdtempSync(path.join(tmpdir(), "pages-"));
const settings = { webAppURL: "http://127.0.0.1:80" } as DeploymentSettings;
const pages: Pages = { name: "name", folder: path.join(parent, "page"), settings };
/**
 * The name "page-2" begins like "page": a check of the path that forgot the separator after the
 * folder would let it through.
 */
const files = {
  "page/index.html": "page",
  "page/assets/a b.js": "script",
  "page/workers/check.js": "worker",
  "page/workers/foreign-picture.worker-a1.js": "worker",
  "page-2/file": "secret",
  file: "secret",
};
beforeAll(() => {
  for (const [name, text] of Object.entries(files)) {
    mkdirSync(path.dirname(path.join(parent, name)), { recursive: true });
    writeFileSync(path.join(parent, name), text);
  }
});
afterAll(() => rmSync(parent, { recursive: true }));

// The parser of addresses leaves "%2f" alone, so "/assets/..%2f..%2ffile" becomes
// "/assets/../../file" only when decoded, and that lies beside the folder. "%zz" can't be decoded
// at all. Unknown names below "/assets/" fail, while other routes get the page.
test.each([
  ["/", "page", "text/html; charset=utf-8"],
  ["/chat/some.id?x=1", "page", "text/html; charset=utf-8"],
  ["/assets/a%20b.js", "script", "text/javascript"],
  ["/assets/missing.js", "Not found", "text/plain;charset=UTF-8"],
  ["/assets/..%2f..%2ffile", "Not found", "text/plain;charset=UTF-8"],
  ["/assets/..%2f..%2fpage-2%2ffile", "Not found", "text/plain;charset=UTF-8"],
  ["/assets/%zz", "Not found", "text/plain;charset=UTF-8"],
])("%s is answered with %j", async (address, text, type) => {
  const response = await pageFile(pages, `app://name${address}`);
  expect(await response.text()).toBe(text);
  expect(response.headers.get("Content-Type")).toBe(type);
});

test("only workers may build code from text, and those reach no network", async () => {
  const policyOf = async (address: string) =>
    (await pageFile(pages, `app://name${address}`)).headers.get("Content-Security-Policy");
  expect(await policyOf("/chat/id")).not.toContain("unsafe-eval");
  // The settings name port 80, yet the policy is expected to allow every port of that host.
  expect(await policyOf("/chat/id")).toMatch(/connect-src [^;]* http:\/\/127\.0\.0\.1:\*/);
  expect(await policyOf("/workers/check.js")).toBe("default-src 'none'; script-src 'self' 'unsafe-eval'");
  // The semicolon right after 'self' makes sure that this worker, which may connect, can't build
  // code from text.
  expect(await policyOf("/workers/foreign-picture.worker-a1.js")).toMatch(
    /script-src 'self'; connect-src https:/,
  );
});
