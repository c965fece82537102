import fs from "node:fs";
import path from "node:path";
import { type DatabaseEntry, readEntries, writeEntry } from "./database-entry";
import { readLog, writeLog } from "./database-log";
import { type Manifest, readManifest, writeManifest } from "./database-manifest";
import { readTable } from "./database-table";

/**
 * Writes a LevelDB database anew with what it holds and shall keep. What was deleted or replaced there is gone then: LevelDB
 * itself leaves it in its files for as long as it likes. Nobody may have the database open. A kill at any moment leaves all
 * that it holds, and a database that can't be read stays as it is.
 */
export function rewriteDatabase(folder: string, isKept: IsKept = () => true): void {
  const names = fs.readdirSync(folder);
  const manifest = readManifest(read(folder, read(folder, "CURRENT").toString().trim()));
  const entries = newestOf(readAll(folder, names, manifest, isKept));

  const next = Math.max(manifest.nextFile, ...names.map((name) => numberOf(name) + 1));
  const log = `${fileNumber(next)}.log`;
  const newManifest = `MANIFEST-${fileNumber(next + 1)}`;
  const lastEntry = Math.max(manifest.lastEntry, entries.at(-1)?.number ?? 0);
  const { order } = manifest;
  // Until the last of these files is there, the others say nothing that the database doesn't know.
  const records = entries.flatMap(({ key, number, value }) =>
    value ? [writeEntry(key, number, value)] : [],
  );
  writeWhole(folder, newManifest, writeManifest({ order, firstLog: next, nextFile: next + 2, lastEntry }));
  writeWhole(folder, log, writeLog(records));
  writeWhole(folder, "CURRENT", Buffer.from(`${newManifest}\n`));

  const staying = new Set(["CURRENT", "LOCK", log, newManifest]);
  for (const name of names.filter((each) => !staying.has(each))) {
    fs.rmSync(path.join(folder, name), { recursive: true, force: true });
  }
}

type IsKept = (key: string) => boolean;

function readAll(
  folder: string,
  names: readonly string[],
  manifest: Manifest,
  isKept: IsKept,
): readonly DatabaseEntry[] {
  const tables = names.filter((name) => /\.(ldb|sst)$/.test(name) && manifest.tables.has(numberOf(name)));
  if (tables.length !== manifest.tables.size) throw new Error("A table is missing");
  const logs = names.filter((name) => name.endsWith(".log") && numberOf(name) >= manifest.firstLog);
  const kept = (entries: readonly DatabaseEntry[]) =>
    entries.filter(({ key }) => isKept(key.toString("latin1")));
  return [
    ...tables.flatMap((name) => kept(readTable(read(folder, name)))),
    ...logs.flatMap((name) => readLog(read(folder, name)).flatMap((record) => kept(readEntries(record)))),
  ];
}

/** In the order in which they were made. */
function newestOf(entries: readonly DatabaseEntry[]): readonly DatabaseEntry[] {
  const newest = new Map<string, DatabaseEntry>();
  for (const entry of entries.toSorted((a, b) => a.number - b.number)) {
    const key = entry.key.toString("latin1");
    newest.delete(key);
    newest.set(key, entry);
  }
  return [...newest.values()];
}

const read = (folder: string, name: string) => fs.readFileSync(path.join(folder, name));

const numberOf = (name: string) => Number(/\d+/.exec(name)?.[0] ?? 0);
const fileNumber = (number: number) => String(number).padStart(6, "0");

function writeWhole(folder: string, name: string, content: Buffer): void {
  const place = path.join(folder, name);
  const beside = `${place}.new`;
  fs.writeFileSync(beside, content, { flush: true });
  fs.renameSync(beside, place);
}
