import { CachedLoader } from "#/base/cached-loader";
import { DisposableBag } from "#/base/lifetime";
import { USER_STORAGE_PATH } from "#/pages/client/workspace-paths";
import { storePerUser } from "#/pages/session/web-store";
import type { ObjectStorage } from "./object-storage";
import { OssStorage } from "./oss-storage";
import { StorageGrant } from "./storage-grant";
import { UploadManager } from "./upload-manager";

const linkSeconds = 3600;

/** What all views of a user's cloud files share. */
export class CloudFiles extends DisposableBag {
  readonly storage: ObjectStorage = new OssStorage(new StorageGrant());
  readonly uploadManager = this.add(new UploadManager(this.storage));
  /** By the paths that blocks know. A link is used as long as it works for ten minutes more. */
  readonly links = new CachedLoader(
    (path: string) => this.storage.previewLink(path.slice(USER_STORAGE_PATH.length), linkSeconds),
    { freshMs: () => (linkSeconds - 600) * 1000, capacity: 200 },
  );
}

export const cloudFilesOf = storePerUser("cloudFiles", () => new CloudFiles());
