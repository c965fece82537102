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
  const url = URL.createObjectURL(content);
  try {
    clickLink({ href: url, download: name });
  } finally {
    setTimeout(() => URL.revokeObjectURL(url));
  }
}

/** Lets the browser fetch a file, in a tab beside this page: it may show it instead of saving it. */
export function downloadFrom(url: string, name: string): void {
  clickLink({ href: url, download: name, target: "_blank", rel: "noopener noreferrer" });
}

function clickLink(properties: Partial<HTMLAnchorElement>): void {
  const link = Object.assign(document.createElement("a"), properties);
  document.body.append(link);
  try {
    link.click();
  } finally {
    link.remove();
  }
}
