import { useEffect, useState } from "react";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { useWebStore } from "#/pages/session/web-store-provider";
import { cloudFilesOf } from "./data/cloud-files-of";
import { CloudStorageStore } from "./data/cloud-storage-store";

/** The user's cloud files for one dialog, which says so when there is no room for what is to be uploaded. */
export function useCloudStorageStore(initialPath = "/"): CloudStorageStore {
  const t = useTranslate();
  const { storage, uploadManager, moves } = cloudFilesOf(useWebStore());
  const [store] = useState(() => new CloudStorageStore({ storage, uploadManager, moves, initialPath }));
  useEffect(() => () => store.dispose(), [store]);
  useEffect(
    () => store.events.on("quotaExceeded", () => toast.error(t("storage.quota-exceeded"))),
    [store, t],
  );
  return store;
}
