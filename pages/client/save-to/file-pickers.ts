/** Dialogs that not every browser has. */
interface FilePickers {
  showSaveFilePicker?(options: { suggestedName: string }): Promise<FileSystemFileHandle>;
  showDirectoryPicker?(options: { id: string; mode: "readwrite" }): Promise<FileSystemDirectoryHandle>;
}
const pickers = globalThis as FilePickers;

/** What the user picked, or nothing where the browser shows no dialog. */
type Picked<T> = T | "dismissed" | undefined;

export const pickFile = (suggestedName: string): Promise<Picked<FileSystemFileHandle>> =>
  pick(() => pickers.showSaveFilePicker?.({ suggestedName }));

export const pickFolder = (): Promise<Picked<FileSystemDirectoryHandle>> =>
  pick(() => pickers.showDirectoryPicker?.({ id: "zv-download-media", mode: "readwrite" }));

async function pick<T>(open: () => Promise<T> | undefined): Promise<Picked<T>> {
  try {
    return await open();
  } catch (error) {
    const { name } = error as Error;
    if (name === "AbortError") return "dismissed";
    // The click was too long ago, or the page is a frame in another one.
    if (name === "SecurityError") return undefined;
    throw error;
  }
}

/** Saves as a link does, into the browser's folder for downloads. */
export function downloadByLink(content: Blob, name: string): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(content);
  link.download = name;
  document.body.append(link);
  try {
    link.click();
  } finally {
    link.remove();
    setTimeout(() => URL.revokeObjectURL(link.href));
  }
}
