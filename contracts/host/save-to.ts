import type { TransferProgress } from "#/base/saved-media/transfer";
import type { ServiceEvents, ServiceId } from "#/channel/service-id";

export const saveToServiceId: ServiceId<SaveTo> = "zv/service-save-to";

export type SaveResult =
  | { readonly status: "canceled" }
  /** The browser fetches the file by itself, and tells the user how that goes. Never the host's answer. */
  | { readonly status: "left-to-browser" }
  /** A save by the browser tells no paths. A batch tells them all, in the order of its sources. */
  | { readonly status: "saved"; readonly filePath?: string; readonly filePaths?: readonly string[] };

export interface SaveOptions {
  readonly suggestedName?: string;
  /** Names this save in its "saveProgress" events; without one there are none. */
  readonly operationId?: string;
}

export type SaveRequest =
  /** Fetches an address into a file that the user picks. A text for options is the suggested name. A path on this machine is copied. */
  | [type: "media", url: string, options?: string | SaveOptions]
  /** Saves a text, in a file with this extension. */
  | [type: "raw", text: string, extension?: string]
  /** Fetches several addresses into a folder that the user picks. */
  | [type: "multimedia", urls: readonly string[], namePrefix?: string];

export interface SaveProgress extends TransferProgress {
  readonly operationId: string;
}

export interface SaveTo {
  readonly serverEvents: ServiceEvents<{ saveProgress: SaveProgress }>;
  save(...request: SaveRequest): Promise<SaveResult>;
  /** Puts an image on the clipboard. */
  copyMedia(url: string): Promise<void>;
}
