import type { SentPart } from "#/pages/client/uploads/send-parts";

/** An object by its path, such as "/photos/2024/lake.jpg". Paths of folders end with "/". */
export interface StoredObject {
  readonly path: string;
  /** In bytes. */
  readonly size: number;
  readonly changedAt: Date;
}

export interface ListedObject extends StoredObject {
  /** Another one stands for another content. A copy has that of its original. */
  readonly tag: string;
}

export interface ObjectPage {
  readonly objects: readonly ListedObject[];
  /** The paths of folders, where the query keeps to one folder. */
  readonly folders: readonly string[];
  /** Where the next page begins, unless this is the last one. */
  readonly next?: string | undefined;
}

export interface ObjectQuery {
  /** What the paths begin with. */
  readonly prefix: string;
  /** Leaves out what lies in folders below, and tells these folders. */
  readonly isFlat?: boolean;
  readonly from?: string | undefined;
  readonly limit: number;
}

/** How far the upload of a large file has come. Later tries go on from there. */
export interface UploadCheckpoint {
  uploadId?: string;
  readonly sent: SentPart[];
}

export interface UploadOptions {
  readonly checkpoint: UploadCheckpoint;
  readonly onProgress: (percent: number) => void;
  /** Hears of an upload in parts before the first of them goes. */
  readonly onBegin: (uploadId: string) => Promise<unknown>;
  readonly signal: AbortSignal;
}

export interface WriteOptions {
  /** Fails with an `EntryNameError` where there is something already. */
  readonly isNew?: boolean;
  readonly signal?: AbortSignal;
}

export interface LinkOptions {
  /** For how long the link works. */
  readonly seconds: number;
  /** The link saves the file under this name instead of showing it. */
  readonly saveAs?: string;
}

/** What the user's files need of an object storage. "/" is the place that belongs to the user. */
export interface ObjectStorage {
  /** The storage has said that no room is left. */
  readonly isFull: boolean;
  list(query: ObjectQuery): Promise<ObjectPage>;
  /** Stores a new file, as `isNew` does. */
  upload(path: string, file: Blob, options: UploadOptions): Promise<void>;
  /** Removes what an upload that was given up has left behind, be it the whole file. */
  takeBack(path: string, file: Blob, checkpoint: UploadCheckpoint): Promise<void>;
  /** Removes the parts of an upload that isn't complete. */
  removeParts(path: string, uploadId: string): Promise<void>;
  put(path: string, content: Blob, options?: WriteOptions): Promise<void>;
  copy(from: string, to: string, options?: WriteOptions): Promise<void>;
  /** Takes a thousand keys at most, and answers those that it refused to delete. */
  delete(paths: readonly string[]): Promise<readonly string[]>;
  /** A link under which anybody can read the object. */
  link(path: string, options: LinkOptions): Promise<string>;
  /** A link that shows the object in a browser. `process` makes something else of a picture, such as a smaller one. */
  previewLink(path: string, seconds: number, process?: string): Promise<string>;
}
