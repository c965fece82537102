/*
 * Gathers a body chunk by chunk in memory into one Blob, for saving by a link, which needs the
 * whole content.
 */
import { chunksOf, TransferMeter, type TransferProgress } from "#/base/saved-media/transfer";

/** Reads a response, and tells how far it is. */
export async function responseToBlobWithProgress(
  response: Response,
  onProgress: (progress: TransferProgress) => void,
): Promise<Blob> {
  const meter = new TransferMeter(response, onProgress);
  const chunks: Uint8Array<ArrayBuffer>[] = [];
  for await (const chunk of chunksOf(response)) {
    chunks.push(chunk);
    meter.add(chunk.length);
  }
  // Reached only when the body has ended without an error.
  meter.finish();
  return new Blob(chunks, { type: response.headers.get("content-type") ?? "" });
}
