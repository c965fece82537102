/*
 * Runs the removal against a real temporary folder that serves as user data and browser data at
 * once. Both tests call remove() on the empty folder first, so that its marker exists and the
 * later calls show what happens although nobody has signed out. The second one builds a small
 * LevelDB database by hand and reads its log back to see which keys are left.
 */
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  truncateSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { readEntries, writeEntry } from "./database-entry";
import { readLog, writeLog } from "./database-log";
import { writeManifest } from "./database-manifest";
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
  // WebStorage and the folder that the site's files were moved to are new. Nothing is awaited
  // before this line, so the deletion can't have ended yet; the poll below sees it end.
  expect(readdirSync(folder)).toHaveLength(own.length + 2);
  await expect.poll(() => readdirSync(folder)).toHaveLength(own.length + 1);
});

test("what sites have written beside the pages goes, too, when it is more than pages write", () => {
  const folder = mkdtempSync(path.join(tmpdir(), "traces-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const traces = new Traces({ userDataPath: folder, browserDataPath: folder });
  traces.remove();
  const database = path.join(folder, "Local Storage/leveldb");
  mkdirSync(database, { recursive: true });
  // Only the third has "/^" in an http address before the zero byte. In the first it stands behind
  // that byte.
  const keys = [
    "app://zavik-ai\0\x01draft /^1",
    "http://zavik-ai.localhost\0\x01draft",
    "https://a.test/^12^3\0\x01x",
  ];
  const records = keys.map((key, index) => writeEntry(Buffer.from(`_${key}`), index + 1, Buffer.from("a")));
  const manifest = { order: Buffer.from("by bytes"), firstLog: 3, nextFile: 4, lastEntry: 0 };
  writeFileSync(path.join(database, "000003.log"), writeLog(records));
  writeFileSync(path.join(database, "MANIFEST-000001"), writeManifest(manifest));
  writeFileSync(path.join(database, "CURRENT"), "MANIFEST-000001\n");
  const kept = () => {
    const log = readdirSync(database).find((name) => name.endsWith(".log"))!;
    const entries = readLog(readFileSync(path.join(database, log))).flatMap(readEntries);
    return entries.map(({ key }) => String(key).slice(1));
  };
  traces.remove();
  expect(kept()).toEqual(keys);
  writeFileSync(path.join(database, "LOG"), "");
  // Above the limit of 100,000,000 bytes, so the marker no longer spares the databases the
  // rewriting.
  truncateSync(path.join(database, "LOG"), 200_000_000);
  traces.remove();
  expect(kept()).toEqual(keys.slice(0, 2));
});
