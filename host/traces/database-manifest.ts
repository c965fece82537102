import { ByteReader, numberBytes, textBytes } from "./byte-reader";
import { readLog, writeLog } from "./database-log";

/** Names the files that make up a database, by their numbers. */
export interface Manifest {
  /** The name of the rule by which keys are sorted. */
  readonly order: Buffer;
  /** The oldest log that isn't in a table yet. */
  readonly firstLog: number;
  readonly nextFile: number;
  readonly lastEntry: number;
  readonly tables: ReadonlySet<number>;
}

const fields = {
  order: 1,
  firstLog: 2,
  nextFile: 3,
  lastEntry: 4,
  nextCleanUp: 5,
  removedTable: 6,
  table: 7,
  /** Long ago there could be two logs. */
  formerLog: 9,
} as const;

/** A manifest is a log too: each record changes what the former ones said. */
export function readManifest(bytes: Buffer): Manifest {
  const numbers = new Map<number, number>();
  const tables = new Set<number>();
  let order: Buffer = Buffer.of();
  for (const reader of readLog(bytes).map((record) => new ByteReader(record))) {
    while (!reader.isAtEnd) {
      const field = reader.number();
      switch (field) {
        case fields.order:
          order = reader.text();
          break;
        case fields.firstLog:
        case fields.nextFile:
        case fields.lastEntry:
        case fields.formerLog:
          numbers.set(field, reader.number());
          break;
        case fields.nextCleanUp:
          readLevel(reader);
          reader.text(); // the key where it begins
          break;
        case fields.removedTable:
          readLevel(reader);
          tables.delete(reader.number());
          break;
        case fields.table:
          readLevel(reader);
          tables.add(reader.number());
          reader.number(); // its size
          reader.text(); // its first key
          reader.text(); // and its last one
          break;
        default:
          throw new Error(`The manifest has the unknown field ${field}`);
      }
    }
  }
  const [firstLog = 0, nextFile = 0, lastEntry = 0] = [
    numbers.get(fields.firstLog),
    numbers.get(fields.nextFile),
    numbers.get(fields.lastEntry),
  ];
  return { order, firstLog, nextFile, lastEntry, tables };
}

/** The manifest of a database that has no tables. */
export function writeManifest(manifest: Omit<Manifest, "tables">): Buffer {
  const numbers = (["firstLog", "nextFile", "lastEntry"] as const).flatMap((name) => [
    numberBytes(fields[name]),
    numberBytes(manifest[name]),
  ]);
  return writeLog([Buffer.concat([numberBytes(fields.order), textBytes(manifest.order), ...numbers])]);
}

/** A table belongs to one of several levels, which matter only for the speed of the database. */
function readLevel(reader: ByteReader): void {
  reader.number();
}
