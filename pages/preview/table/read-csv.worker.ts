/*
 * Parses CSV files in a worker, and answers with a page of rows or, on failure, the error's
 * message as a string.
 */
import { LruMap } from "#/base/lru-map";
import { isListening } from "#/pages/client/timed-worker";
import type { CsvQuestion } from "./csv-file";
import { csvPageOf } from "./csv-page";
import { decodeText } from "./decode-text";
import { parseCsv } from "./parse-csv";

/** Those that were read last, since they are read page by page. */
const tables = new LruMap<number, Promise<string[][]>>(3);

addEventListener("message", ({ data: { id, file, page } }: MessageEvent<CsvQuestion>) => {
  // The promise is kept, so pages asked for during the first reading wait for the same parse.
  const table =
    tables.get(id) ?? file.arrayBuffer().then((bytes) => parseCsv(decodeText(new Uint8Array(bytes))));
  tables.set(id, table);
  table.then(
    (rows) => postMessage(csvPageOf(rows, page)),
    ({ message }: Error) => postMessage(message),
  );
});
postMessage(isListening);
