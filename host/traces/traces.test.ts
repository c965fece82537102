import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { Traces } from "./traces";

test("what sites in answers have stored goes at every start, which doesn't wait for that", async () => {
  const folder = mkdtempSync(path.join(tmpdir(), "traces-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const traces = new Traces({ userDataPath: folder, browserDataPath: folder });
  traces.remove();
  const own = readdirSync(folder);
  const site = path.join(folder, "WebStorage/2/FileSystem");
  mkdirSync(site, { recursive: true });
  writeFileSync(path.join(site, "file"), "");
  writeFileSync(path.join(folder, "WebStorage/QuotaManager"), "");
  traces.remove();
  expect(readdirSync(path.join(folder, "WebStorage"))).toEqual(["QuotaManager"]);
  expect(readdirSync(folder)).toHaveLength(own.length + 2);
  await expect.poll(() => readdirSync(folder)).toHaveLength(own.length + 1);
});
