import { retry } from "#/base/retry";
import type { CompleteUploadInput } from "#/contracts/uploads";
import { fetchSuccess, type RequestOptions } from "../request";
import { sendTelling } from "./send-telling";
import { type UploadPatience, UploadRequestError } from "./upload-request";

interface Parts {
  /** Counted from 1. */
  readonly partNumbers: readonly number[];
  /** Bytes of each part but the last. */
  readonly partSize: number;
  readonly send: SendPart;
  /** False where nobody puts the parts together by their tags: a store may show these to no page. */
  readonly needsTags?: boolean;
  /** What an earlier try has sent. Whatever arrives is added, so that a later try goes on from there. */
  readonly sent?: SentPart[];
}

/** Sends one part once in the given way, and answers its tag as it is told, or nothing. */
type SendPart = (
  partNumber: number,
  bytes: Blob,
  way: Required<Pick<RequestOptions, "signal" | "send">>,
) => Promise<string | null>;

export type SentPart = CompleteUploadInput["parts"][number];

const atOnce = 4;
const tries = 4;

/** Sends the parts of a file, several at a time, and tells what percentage of its bytes has gone out. */
export async function sendParts(
  file: Blob,
  { partNumbers, partSize, send, needsTags = true, sent = [] }: Parts,
  patience: UploadPatience,
  onProgress?: (percent: number) => void,
): Promise<SentPart[]> {
  const waiting = partNumbers.filter((number) => !sent.some((part) => part.partNumber === number)).values();
  // One part that fails for good ends the others.
  const ending = new AbortController();
  const signal = AbortSignal.any([ending.signal, ...(patience.signal ? [patience.signal] : [])]);

  const sizeOf = (number: number) => Math.min(partSize, file.size - (number - 1) * partSize);
  const bytes = new Map(sent.map(({ partNumber }) => [partNumber, sizeOf(partNumber)]));
  let percent = 0;
  const tell = (partNumber: number, count: number) => {
    bytes.set(partNumber, Math.min(count, sizeOf(partNumber)));
    const total = Array.from(bytes.values()).reduce((sum, own) => sum + own, 0);
    const next = Math.floor((total / (file.size || 1)) * 100);
    if (next !== percent) onProgress?.((percent = next));
  };

  const sendWaiting = async () => {
    for (const partNumber of waiting) {
      const part = file.slice((partNumber - 1) * partSize, partNumber * partSize);
      const way = { signal, send: sendTelling((count) => tell(partNumber, count)) };
      const tag = await retry(() => send(partNumber, part, way), { ...patience, signal, tries });
      const etag = (tag ?? "").replaceAll('"', "");
      if (!etag && needsTags) throw new UploadRequestError("Missing ETag in upload response");
      sent.push({ partNumber, etag });
      tell(partNumber, partSize);
    }
  };
  try {
    await Promise.all(Array.from({ length: atOnce }, sendWaiting));
  } finally {
    ending.abort();
  }
  return sent.toSorted((a, b) => a.partNumber - b.partNumber);
}

/** Each address lets its part in, without another sign of who sends it. */
export function sendToAddresses(addressOf: (partNumber: number) => string | undefined): SendPart {
  return async (partNumber, body, way) => {
    const address = addressOf(partNumber);
    if (!address) throw new UploadRequestError(`Missing presigned URL for part ${partNumber}`, 404);
    const response = await fetchSuccess(address, {
      method: "PUT",
      headers: { "Content-Type": "application/octet-stream" },
      credentials: "omit",
      body,
      ...way,
      toError: ({ status, statusText }) =>
        new UploadRequestError(`Upload part failed: ${status} ${statusText}`, status),
    });
    return response.headers.get("ETag");
  };
}
