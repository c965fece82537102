import type { ServiceEvents, ServiceId } from "#/channel/service-id";

export const saveToServiceId: ServiceId<SaveTo> = "zv/service-save-to";

export type SaveResult =
  | { readonly status: "canceled" }
  /** A save by the browser tells no paths. A batch tells them all, in the order of its sources. */
  | { readonly status: "saved"; readonly filePath?: string; readonly filePaths?: readonly string[] };

export interface SaveOptions {
  readonly suggestedName?: string;
  /** Names this save in its "saveProgress" events; without one there are none. */
  readonly operationId?: string;
}

export interface SaveProgress {
  /** Bytes so far. */
  readonly loaded: number;
  /** Absent while the length is unknown, and `percent` with it. */
  readonly total?: number;
  /** A whole number, 0 to 100. */
  readonly percent?: number;
}

export interface SaveToEvents {
  saveProgress: SaveProgress & { readonly operationId: string };
}

export interface SaveTo {
  readonly serverEvents: ServiceEvents<SaveToEvents>;
  /** Fetches an address into a file that the user picks. A text for options is the suggested name. */
  save(type: "media", url: string, options?: string | SaveOptions): Promise<SaveResult>;
  /** Saves a text. */
  save(type: "raw", text: string, extension?: string): Promise<SaveResult>;
  /** Fetches several addresses into a folder that the user picks. */
  save(type: "multimedia", urls: readonly string[], namePrefix?: string): Promise<SaveResult>;
  /** Puts an image on the clipboard. */
  copyMedia(url: string): Promise<void>;
}
