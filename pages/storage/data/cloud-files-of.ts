import { storePerUser } from "#/pages/session/web-store";
import { DisposableBag } from "#/base/lifetime";
import type { ObjectStorage } from "./object-storage";
import { OssStorage } from "./oss-storage";
import { StorageGrant } from "./storage-grant";
import { UploadManager } from "./upload-manager";

/** What all views of a user's cloud files share. */
export class CloudFiles extends DisposableBag {
  readonly storage: ObjectStorage = new OssStorage(new StorageGrant());
  readonly uploadManager = this.add(new UploadManager(this.storage));
}

export const cloudFilesOf = storePerUser("cloudFiles", () => new CloudFiles());
