import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { Traces } from "./traces";

test("what sites in answers have stored goes at every start", () => {
  const folder = mkdtempSync(path.join(tmpdir(), "traces-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const traces = new Traces({ userDataPath: folder, browserDataPath: folder });
  traces.remove();
  const site = path.join(folder, "WebStorage/2/FileSystem");
  mkdirSync(site, { recursive: true });
  writeFileSync(path.join(folder, "WebStorage/QuotaManager"), "");
  traces.remove();
  expect([site, path.dirname(site), path.join(folder, "WebStorage/QuotaManager")].map(existsSync)).toEqual([
    false,
    false,
    true,
  ]);
});
