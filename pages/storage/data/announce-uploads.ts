import type { Dispose } from "#/base/lifetime";
import { beginWork } from "#/pages/client/unfinished-work";
import { isUnderWay } from "#/pages/client/uploads/upload-queue";
import type { UploadManager } from "./upload-manager";

/** Lets nobody leave the page by mistake as long as files are on their way. */
export function announceUploads(manager: UploadManager): Dispose {
  let end: Dispose | undefined;
  const count = () => [...manager.uploads.values()].filter(isUnderWay).length;
  const follow = () => {
    const isBusy = [...manager.uploads.values()].some(isUnderWay);
    if (isBusy) end ??= beginWork({ count, giveUp: () => manager.clearAll() });
    else {
      end?.();
      end = undefined;
    }
  };
  const stop = manager.uploads.subscribe(follow);
  return () => {
    stop();
    end?.();
  };
}
