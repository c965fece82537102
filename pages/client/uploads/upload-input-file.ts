import { needed, numberOf, recordReader, tableReader, textOf } from "#/base/read-fields";
import type { BeginUploadInput } from "#/contracts/uploads";
import { sendParts, sendToAddresses } from "./send-parts";
import { splitFileName } from "./split-file-name";
import { requestUpload, uploadPatience } from "./upload-request";

const readBegun = recordReader({
  upload_id: needed(textOf),
  part_size: needed(numberOf),
  total_parts: needed(numberOf),
  /** By the numbers of the parts, from 1. */
  presigned_urls: needed(tableReader(textOf)),
});

interface UploadOptions {
  readonly signal?: AbortSignal;
  /** Hears whole percentages: 100 when the file can be read. */
  readonly onProgress?: (percent: number) => void;
}

/** Sends a file that a run in the cloud gets as an input, and answers the address under which the run reads it. */
export async function uploadInputFile(
  file: File,
  { signal, onProgress }: UploadOptions = {},
): Promise<string> {
  const [name, extension] = splitFileName(file.name);
  const input: BeginUploadInput = { file_name: name, file_extension: extension, size: file.size };
  const upload = await requestUpload("init", readBegun, { input, signal });
  await sendParts(
    file,
    {
      partSize: upload.part_size,
      partNumbers: Array.from({ length: upload.total_parts }, (_, index) => index + 1),
      send: sendToAddresses((number) => upload.presigned_urls[number]),
      needsTags: false,
    },
    uploadPatience(signal),
    (percent) => onProgress?.(Math.min(99, percent)),
  );
  const id = encodeURIComponent(upload.upload_id);
  const { url } = await requestUpload(`${id}/url`, recordReader({ url: needed(textOf) }), { signal });
  onProgress?.(100);
  return url;
}
