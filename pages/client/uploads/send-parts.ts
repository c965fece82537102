import { retry } from "#/base/retry";
import type { CompleteUploadInput } from "#/contracts/uploads";
import { fetchSuccess } from "../request";
import { type UploadPatience, UploadRequestError } from "./upload-request";

interface Parts {
  /** Counted from 1. */
  readonly partNumbers: readonly number[];
  /** Bytes of each part but the last. */
  readonly partSize: number;
  /** Where each part goes, by its number. Asked for when the part is about to go, for an address may expire. */
  readonly addresses: { get(partNumber: number): string | undefined | Promise<string> };
  /** False where nobody puts the parts together by their tags: a store may show these to no page. */
  readonly needsTags?: boolean;
  /** What an earlier try has sent. Whatever arrives is added, so that a later try goes on from there. */
  readonly sent?: SentPart[];
}

export type SentPart = CompleteUploadInput["parts"][number];

const atOnce = 4;
const tries = 4;

/** Sends the parts of a file, several at a time, and tells after each what percentage has arrived. */
export async function sendParts(
  file: Blob,
  { partNumbers, partSize, addresses, needsTags = true, sent = [] }: Parts,
  patience: UploadPatience,
  onProgress?: (percent: number) => void,
): Promise<SentPart[]> {
  const waiting = partNumbers.filter((number) => !sent.some((part) => part.partNumber === number)).values();
  // One part that fails for good ends the others.
  const ending = new AbortController();
  const signal = AbortSignal.any([ending.signal, ...(patience.signal ? [patience.signal] : [])]);

  const sendWaiting = async () => {
    for (const partNumber of waiting) {
      const address = await addresses.get(partNumber);
      if (!address) throw new UploadRequestError(`Missing presigned URL for part ${partNumber}`);
      const bytes = file.slice((partNumber - 1) * partSize, partNumber * partSize);
      const etag = await retry(() => putPart(address, bytes, signal), { ...patience, signal, tries });
      if (!etag && needsTags) throw new UploadRequestError("Missing ETag in upload response");
      sent.push({ partNumber, etag });
      onProgress?.(Math.floor((sent.length / partNumbers.length) * 100));
    }
  };
  try {
    await Promise.all(Array.from({ length: atOnce }, sendWaiting));
  } finally {
    ending.abort();
  }
  return sent.toSorted((a, b) => a.partNumber - b.partNumber);
}

/** The address lets the part in, without another sign of who sends it. Answers the part's tag, if that is told. */
async function putPart(url: string, body: Blob, signal: AbortSignal): Promise<string> {
  const response = await fetchSuccess(url, {
    method: "PUT",
    headers: { "Content-Type": "application/octet-stream" },
    credentials: "omit",
    body,
    signal,
    send: fetch,
    toError: ({ status, statusText }) =>
      new UploadRequestError(`Upload part failed: ${status} ${statusText}`, status),
  });
  return (response.headers.get("ETag") ?? "").replaceAll('"', "");
}
