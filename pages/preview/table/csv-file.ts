import { CachedLoader } from "#/base/cached-loader";
import { TimedWorker, workerHelper } from "#/pages/client/timed-worker";
import { fetchFile } from "../text-file";
import type { CsvPage } from "./csv-page";

/** Reads a page of a CSV file. The first one is 1. */
export type ReadCsv = (path: string, page: number) => Promise<CsvPage>;

export interface CsvQuestion {
  /** Tells files apart, so that each is read once for all its pages. */
  readonly id: number;
  readonly file: Blob;
  readonly page: number;
}

/** Enough for the longest file on a slow machine. */
const limitMs = 60_000;

const worker = new TimedWorker<CsvQuestion, CsvPage | string>(
  workerHelper(() => new Worker(new URL("./read-csv.worker.ts", import.meta.url), { type: "module" })),
  limitMs,
);

let count = 0;
const files = new CachedLoader(async (address: string) => ({ id: ++count, file: await fetchFile(address) }), {
  capacity: 5,
});

export const readCsvByAddress: ReadCsv = async (address, page) => {
  const answer = await worker.ask({ ...(await files.get(address)), page });
  if (typeof answer === "string") throw new Error(answer);
  return answer;
};
