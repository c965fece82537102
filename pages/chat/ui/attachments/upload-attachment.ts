import { compressImage, needsImageCompression } from "#/pages/client/uploads/compress-image";
import { uploadFile } from "#/pages/client/uploads/upload-file";
import type { RunUpload } from "#/pages/client/uploads/upload-queue";

export function fileNameOf(file: File): string {
  return file.name.trim() || "attachment";
}

/** Sends what goes with a message, a large picture in a smaller version. Answers its address. */
export const uploadAttachment: RunUpload = async (attached, report, signal) => {
  const original = { file: attached, fileName: fileNameOf(attached) };
  if (needsImageCompression(original)) report({ kind: "compressing" });
  const { file, fileName } = await compressImage(original, signal);
  const onProgress = (percent: number) => report({ kind: "uploading", percent });
  onProgress(0);
  return uploadFile(file, fileName, { signal, onProgress });
};
