/*
 * Uploads a file in three steps that depend on each other: the service creates an upload and sets
 * the part size, it hands out an address for each part, and after the parts are sent it joins them
 * by their tags. The id and key from the first step go into both later requests. Requests to the
 * service are retried here, while sendParts retries the parts by its own count, with the same
 * patience. The address comes only from the last step.
 */
import { listReader, needed, numberOf, type Reader, recordReader, textOf } from "#/base/read-fields";
import { retry } from "#/base/retry";
import type { Sleep } from "#/base/sleep";
import type { CompleteUploadInput, CreateUploadInput, PartAddressesInput } from "#/contracts/uploads";
import { RequestError } from "../request-error";
import { sendParts, sendToAddresses } from "./send-parts";
import { splitFileName } from "./split-file-name";
import { requestUpload, uploadPatience, UploadRequestError } from "./upload-request";

const readCreated = recordReader({
  uploadID: needed(textOf),
  key: needed(textOf),
  /** Bytes of each part but the last. */
  partSize: needed(numberOf),
  totalParts: needed(numberOf),
});
const readPartAddresses = listReader(
  recordReader({ partNumber: needed(numberOf), uploadURL: needed(textOf) }),
);
const readCompleted = recordReader({ downloadURL: textOf });

interface UploadOptions {
  readonly signal?: AbortSignal;
  /** Hears whole percentages up to 99: the end is the answer. */
  readonly onProgress?: (percent: number) => void;
  readonly sleep?: Sleep;
}

const tries = 3;

/** Sends a file to the upload service, and answers the address under which it can be read from then on. */
export async function uploadFile(
  file: Blob,
  fileName: string,
  { signal, onProgress, sleep }: UploadOptions = {},
): Promise<string> {
  const patience = uploadPatience(signal, sleep);
  const request = async <Data>(
    action: string,
    read: Reader<Data>,
    input: object,
    failure: string,
  ): Promise<Data> => {
    try {
      return await retry(() => requestUpload(`action/${action}`, read, { input, signal }), {
        ...patience,
        tries,
      });
    } catch (error) {
      // Comes first so that an abort is thrown as the signal's own reason and not reworded as a
      // failed step.
      signal?.throwIfAborted();
      if (!(error instanceof RequestError)) throw error;
      const { message, status, code, explanation } = error;
      // Only the message changes. Status, code and explanation are passed on, since callers tell a
      // lack of credit from other refusals by them.
      throw new UploadRequestError(`${failure}: ${message}`, status, code, explanation);
    }
  };

  const { uploadID, key, partSize, totalParts } = await request(
    "create-multipart-upload",
    readCreated,
    {
      filename: fileName,
      fileSuffix: splitFileName(fileName)[1],
      fileSize: file.size,
    } satisfies CreateUploadInput,
    "Failed to create multipart upload",
  );
  const partNumbers = Array.from({ length: totalParts }, (_, index) => index + 1);
  const partAddresses = await request(
    "generate-presigned-urls",
    readPartAddresses,
    { uploadID, key, partNumbers } satisfies PartAddressesInput,
    "Failed to generate presigned URLs",
  );
  // Kept by number because the answer may list the parts in another order. A number without an
  // address fails only when its part is about to be sent.
  const addresses = new Map(partAddresses.map(({ partNumber, uploadURL }) => [partNumber, uploadURL]));
  const send = sendToAddresses((number) => addresses.get(number));
  const parts = await sendParts(file, { partSize, partNumbers, send }, patience, (percent) =>
    onProgress?.(Math.min(99, percent)),
  );
  const { downloadURL } = await request(
    "complete-multipart-upload",
    readCompleted,
    { uploadID, key, parts } satisfies CompleteUploadInput,
    "Failed to complete multipart upload",
  );
  // The reader lets a missing address through, so it is caught here, as is an empty one.
  if (!downloadURL) throw new UploadRequestError("No cache URL received from server");
  return downloadURL;
}
