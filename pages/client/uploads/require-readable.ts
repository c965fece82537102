/** The file was changed, moved or deleted since it was chosen, or is a folder. */
export class UnreadableFileError extends Error {
  override readonly name = "UnreadableFileError";
}

export async function requireReadable(file: Blob): Promise<void> {
  try {
    await file.slice(0, 1).arrayBuffer();
  } catch (cause) {
    throw new UnreadableFileError("The file can't be read", { cause });
  }
}
