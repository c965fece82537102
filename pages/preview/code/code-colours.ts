import { CachedLoader } from "#/base/cached-loader";
import { TimedWorker, workerHelper } from "#/pages/client/timed-worker";
import type { ColouredPiece } from "./coloured-pieces";

export interface WrittenCode {
  readonly code: string;
  /** In small letters. */
  readonly language: string;
}

/** Some code would take minutes. It stays without colours. */
const limitMs = 2000;

const worker = new TimedWorker<WrittenCode, readonly ColouredPiece[] | null>(
  workerHelper(() => new Worker(new URL("./highlight.worker.ts", import.meta.url), { type: "module" })),
  limitMs,
);

/** Code in its colours, or null where it has none. The first line names its language. */
export const codeColours = new CachedLoader<string, readonly ColouredPiece[] | null>(
  (written) => {
    const end = written.indexOf("\n");
    const question = { language: written.slice(0, end), code: written.slice(end + 1) };
    return worker.ask(question).catch((error: unknown) => {
      console.warn("[code] it stays without colours", error);
      return null;
    });
  },
  { capacity: 100 },
);
