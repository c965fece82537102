/*
 * Rewrites a small database again and again, with a simulated kill before a later rename or
 * deletion each time, and checks that the entries which count can still be read. The kills are
 * errors thrown by spies on `fs`, and the folder keeps what each one left behind for the next
 * round.
 */
import { createHash } from "node:crypto";
import fs from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { textBytes } from "./byte-reader";
import { readEntries, writeEntry } from "./database-entry";
import { readLog, writeLog } from "./database-log";
import { writeManifest } from "./database-manifest";
import { rewriteDatabase } from "./rewrite-database";

test("a kill while a database is written anew costs nothing, and in the end nothing deleted is left", () => {
  const place = fs.mkdtempSync(path.join(tmpdir(), "database-"));
  onTestFinished(() => fs.rmSync(place, { recursive: true }));
  const folder = path.join(place, "database");
  fs.mkdirSync(folder);
  // 135,000 bytes don't fit into a log block of 32 KiB, so this record is written in several
  // pieces.
  const long = "Are you there? ".repeat(9000);
  const records = [
    ...["light", "dark"].map((theme, index) =>
      writeEntry(Buffer.from("theme"), index + 1, Buffer.from(theme)),
    ),
    writeEntry(Buffer.from("diary"), 3, Buffer.from("Dear diary")),
    writeEntry(Buffer.from("unsent"), 4, Buffer.from(long)),
    deletion("diary", 5),
  ];
  // `lastEntry` is behind the log, whose entries go up to 5.
  const manifest = { order: Buffer.from("by bytes"), firstLog: 3, nextFile: 4, lastEntry: 0 };
  fs.writeFileSync(path.join(folder, "000003.log"), writeLog(records));
  fs.writeFileSync(path.join(folder, "MANIFEST-000001"), writeManifest(manifest));
  fs.writeFileSync(path.join(folder, "CURRENT"), "MANIFEST-000001\n");

  /** What somebody finds there who opens the database now. */
  const content = () => {
    // A copy, because `rewriteDatabase` would otherwise finish the interrupted work in the folder
    // itself.
    const copy = path.join(place, "copy");
    fs.cpSync(folder, copy, { recursive: true });
    rewriteDatabase(copy);
    const [log] = fs.readdirSync(copy).filter((name) => name.endsWith(".log"));
    const entries = readLog(fs.readFileSync(path.join(copy, log!))).flatMap(readEntries);
    fs.rmSync(copy, { recursive: true });
    return Object.fromEntries(entries.map(({ key, value }) => [String(key), hashOf(value!)]));
  };
  const stays = { theme: hashOf("dark"), unsent: hashOf(long) };
  // Taken before the spies replace them, or each step would call itself.
  const { renameSync, rmSync } = fs;
  // Round 0 fails at the first step, round 2 at the third. The loop ends with the first round that
  // gets through.
  for (let steps = 0, isKilled = true; isKilled; steps++) {
    let left = steps;
    isKilled = false;
    const step =
      <Rest extends unknown[]>(work: (...rest: Rest) => void) =>
      (...rest: Rest) => {
        isKilled = left-- <= 0;
        if (isKilled) throw new Error("The program was killed");
        work(...rest);
      };
    vi.spyOn(fs, "renameSync").mockImplementation(step(renameSync));
    vi.spyOn(fs, "rmSync").mockImplementation(step(rmSync));
    try {
      rewriteDatabase(folder);
    } catch (error) {
      if (!isKilled) throw error;
    }
    // `content` renames and deletes files too, so it needs the real functions back.
    vi.restoreAllMocks();
    expect(content()).toEqual(stays);
  }
  const texts = fs.readdirSync(folder).map((name) => fs.readFileSync(path.join(folder, name), "latin1"));
  expect(texts.filter((text) => /diary|light/.test(text))).toEqual([]);
});

const hashOf = (text: string | Buffer) => createHash("sha1").update(text).digest("hex");

function deletion(key: string, number: number): Buffer {
  // The first 12 bytes hold number and count. The kind follows, here 0 for deleted, and then the
  // key without a value.
  const header = writeEntry(Buffer.from(key), number, Buffer.of()).subarray(0, 12);
  return Buffer.concat([header, Buffer.of(0), textBytes(Buffer.from(key))]);
}
