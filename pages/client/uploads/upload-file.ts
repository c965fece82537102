import { retry } from "#/base/retry";
import { type Sleep, sleep as realSleep } from "#/base/sleep";
import type {
  CompletedUpload,
  CompleteUploadInput,
  CreatedUpload,
  CreateUploadInput,
  PartAddress,
  PartAddressesInput,
} from "#/contracts/uploads";
import { detectPaymentRequired } from "../payment-required";
import {
  isRetryableUploadError,
  requestUpload,
  uploadErrorMessage,
  UploadRequestError,
} from "./upload-request";

interface UploadOptions {
  readonly signal?: AbortSignal;
  /** Hears whole percentages; the last one before the end is 99. */
  readonly onProgress?: (percent: number) => void;
  readonly sleep?: Sleep;
}

type Attempt = <T>(tries: number, run: () => Promise<T>) => Promise<T>;

const partsAtOnce = 4;
const requestTries = 3;
const partTries = 4;

/** Sends a file to the upload service in parts, and answers the address under which everybody can read it. */
export async function uploadFile(
  file: Blob,
  fileName: string,
  { signal, onProgress, sleep = sleepUnevenly }: UploadOptions = {},
): Promise<string> {
  // One part that fails for good ends the others.
  const ending = new AbortController();
  const either = signal ? AbortSignal.any([signal, ending.signal]) : ending.signal;
  const attempt: Attempt = (tries, run) => {
    either.throwIfAborted();
    return retry(run, {
      tries,
      pauseMs: 600,
      maxPauseMs: 5000,
      retryable: isRetryableUploadError,
      signal: either,
      sleep,
    });
  };
  const request = async <Data>(action: string, input: object, failure: string): Promise<Data> => {
    try {
      return await attempt(requestTries, () => requestUpload<Data>(action, input, either));
    } catch (error) {
      either.throwIfAborted();
      const { status, code } = detectPaymentRequired(error) ?? {};
      throw new UploadRequestError(`${failure}: ${uploadErrorMessage(error)}`, status, code);
    }
  };

  const { uploadID, key, partSize, totalParts } = await request<CreatedUpload>(
    "create-multipart-upload",
    {
      filename: fileName,
      fileSuffix: suffixOf(fileName),
      fileSize: file.size,
    } satisfies CreateUploadInput,
    "Failed to create multipart upload",
  );
  const partNumbers = Array.from({ length: totalParts }, (_, index) => index + 1);
  const addresses = await request<readonly PartAddress[]>(
    "generate-presigned-urls",
    { uploadID, key, partNumbers } satisfies PartAddressesInput,
    "Failed to generate presigned URLs",
  );
  const addressOf = new Map(addresses.map(({ partNumber, uploadURL }) => [partNumber, uploadURL]));

  const parts: CompleteUploadInput["parts"] = [];
  const waiting = partNumbers.values();
  const sendWaiting = async () => {
    for (const partNumber of waiting) {
      const address = addressOf.get(partNumber);
      if (!address) throw new Error(`Missing presigned URL for part ${partNumber}`);
      const bytes = file.slice((partNumber - 1) * partSize, partNumber * partSize);
      const etag = await attempt(partTries, () => putPart(address, bytes, either));
      parts.push({ partNumber, etag });
      onProgress?.(Math.min(99, Math.floor((parts.length / totalParts) * 100)));
    }
  };
  try {
    await Promise.all(Array.from({ length: partsAtOnce }, sendWaiting));
  } catch (error) {
    ending.abort();
    throw error;
  }

  const { downloadURL } = await request<CompletedUpload>(
    "complete-multipart-upload",
    {
      uploadID,
      key,
      parts: parts.toSorted((a, b) => a.partNumber - b.partNumber),
    } satisfies CompleteUploadInput,
    "Failed to complete multipart upload",
  );
  if (!downloadURL) throw new Error("No cache URL received from server");
  return downloadURL;
}

/** Sends one part to an address that lets it in without any other sign of who sends it; answers the part's tag. */
async function putPart(url: string, body: Blob, signal: AbortSignal): Promise<string> {
  const response = await fetch(url, {
    method: "PUT",
    headers: { "Content-Type": "application/octet-stream" },
    credentials: "omit",
    body,
    signal,
  });
  const { ok, status, statusText } = response;
  if (!ok) throw new UploadRequestError(`Upload part failed: ${status} ${statusText}`, status);
  const etag = response.headers.get("ETag");
  if (!etag) throw new Error("Missing ETag in upload response");
  return etag.replaceAll('"', "");
}

/** Without the dot; a name that only begins with one has none. */
function suffixOf(fileName: string): string {
  const dot = fileName.lastIndexOf(".");
  return dot > 0 ? fileName.slice(dot + 1) : "";
}

/** Requests that failed together don't come back together. */
const sleepUnevenly: Sleep = (ms, signal) => realSleep(ms + Math.random() * 250, signal);
