import { CachedLoader } from "#/base/cached-loader";
import { DisposableBag } from "#/base/lifetime";
import { USER_STORAGE_PATH } from "#/pages/client/workspace-paths";
import { storePerUser } from "#/pages/session/web-store";
import { announceUploads } from "./announce-uploads";
import { EntryMoves } from "./entry-moves";
import { thisMachine } from "./machine";
import type { ObjectStorage } from "./object-storage";
import { OssStorage } from "./oss-storage";
import { StorageGrant } from "./storage-grant";
import { UploadManager } from "./upload-manager";

const linkSeconds = 3600;
/** The storage allows for clocks that are a quarter of an hour late. */
const spareSeconds = 1200;

/** What all views of a user's cloud files share. */
export class CloudFiles extends DisposableBag {
  readonly storage: ObjectStorage = new OssStorage(new StorageGrant());
  readonly uploadManager: UploadManager;
  readonly moves: EntryMoves;
  /** By the paths that blocks know. A link is used as long as it works for a while. */
  readonly links = new CachedLoader(
    (path: string) => this.storage.previewLink(path.slice(USER_STORAGE_PATH.length), linkSeconds),
    { freshMs: () => (linkSeconds - spareSeconds) * 1000, capacity: 200 },
  );

  constructor(userId: string) {
    super();
    const machine = thisMachine();
    this.uploadManager = this.add(new UploadManager(this.storage, userId, machine));
    this.add(announceUploads(this.uploadManager));
    this.moves = this.add(new EntryMoves(this.storage, userId, machine));
  }
}

export const cloudFilesOf = storePerUser("cloudFiles", ({ user }) => new CloudFiles(user.uid));
