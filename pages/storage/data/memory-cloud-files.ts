import { DisposableBag } from "#/base/lifetime";
import { EntryMoves } from "./entry-moves";
import { thisMachine } from "./machine";
import { MemoryStorage } from "./memory-storage";
import { UploadManager } from "./upload-manager";

/** What the views of a user's cloud files share, for tests: all of it is kept in memory. */
export function memoryCloudFiles(texts: Readonly<Record<string, string>>) {
  const bag = new DisposableBag();
  const storage = new MemoryStorage(texts);
  const uploadManager = bag.add(new UploadManager(storage, "ann", thisMachine()));
  const moves = bag.add(new EntryMoves(storage, "ann", thisMachine()));
  return Object.assign(bag, { storage, uploadManager, moves });
}
