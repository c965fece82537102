import type { SilenceLimit } from "../silence-limit";

export interface TransferProgress {
  /** Bytes so far. */
  readonly loaded: number;
  /** Absent while the length is unknown, and `percent` with it. */
  readonly total?: number | undefined;
  /** A whole number, 0 to 100. */
  readonly percent?: number | undefined;
}

/** Counts the bytes of a response, and tells so at the beginning, after each chunk and at the end. */
export class TransferMeter {
  readonly #report: (progress: TransferProgress) => void;
  readonly #total: number | undefined;
  #loaded = 0;

  constructor({ headers }: Response, report: (progress: TransferProgress) => void) {
    this.#report = report;
    this.#total = parseContentLength(headers.get("content-length"));
    this.add(0);
  }

  add(bytes: number): void {
    this.#loaded += bytes;
    const total = this.#total;
    const percent = total && Math.min(Math.round((this.#loaded / total) * 100), 100);
    this.#report({ loaded: this.#loaded, total, percent });
  }

  finish(): void {
    this.#report({ loaded: this.#loaded, total: this.#total ?? this.#loaded, percent: 100 });
  }
}

const longestRefusal = 100_000;

/** Fails with what the server says when it refuses. */
export async function requireSuccess(response: Response): Promise<Response> {
  if (!response.ok) throw new Error(await (await wholeOf(response, longestRefusal)).text());
  return response;
}

/** The body of a response as it comes. The transfer ends with the loop that reads it. */
export async function* chunksOf({ body }: Response): AsyncGenerator<Uint8Array<ArrayBuffer>, void> {
  const reader = body?.getReader();
  if (!reader) return;
  try {
    for (;;) {
      const { done, value } = await reader.read();
      if (done) return;
      yield value;
    }
  } finally {
    // Does nothing once all has been read.
    reader.cancel().catch(() => {});
  }
}

/** What is looked at or copied has to fit into the memory, and a server can send without end. */
const longestWhole = 200_000_000;

export class FileTooLongError extends Error {
  override name = "FileTooLongError";
}

/** The body of a response in one piece. Each part of it is a sign of life. */
export async function wholeOf(
  response: Response,
  longest = longestWhole,
  limit?: SilenceLimit,
): Promise<Blob> {
  const chunks: Uint8Array<ArrayBuffer>[] = [];
  let size = 0;
  for await (const bytes of chunksOf(response)) {
    limit?.hear();
    size += bytes.length;
    if (size > longest) throw new FileTooLongError(`More than ${longest} bytes`);
    chunks.push(bytes);
  }
  return new Blob(chunks, { type: response.headers.get("content-type") ?? "" });
}

function parseContentLength(header: string | null): number | undefined {
  const length = Number(header);
  return length > 0 && Number.isFinite(length) ? length : undefined;
}
