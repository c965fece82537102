import { useEffect, useEffectEvent, useRef, useState } from "react";
import { failureText } from "#/pages/client/failure-text";
import { uploadInputFile } from "#/pages/client/uploads/upload-input-file";
import { type Upload, UploadQueue } from "#/pages/client/uploads/upload-queue";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";

export interface UploadEvents {
  /** Each file is told as soon as it has arrived, in any order. */
  readonly onAdd: (address: string) => void;
  /** Tells whether some are still on their way. */
  readonly onWait: (isWaiting: boolean) => void;
}

/** Uploads files for a run, as long as their field shows, and says how it went. Those that have arrived leave the list. */
export function useInputUploads({ onAdd, onWait }: UploadEvents): {
  readonly queue: UploadQueue;
  readonly uploads: readonly Upload[];
} {
  const t = useTranslate();
  const [queue] = useState(
    () =>
      new UploadQueue(async (file, report, signal) => {
        const onProgress = (percent: number) => report({ kind: "uploading", percent });
        return uploadInputFile(file, { signal, onProgress });
      }),
  );
  useEffect(() => () => queue.clear(), [queue]);
  const byId = useValue(queue.uploads.$);
  const uploads = [...byId.values()];
  const isWaiting = uploads.some(({ state }) => state.kind !== "failed");
  useEffect(() => {
    onWait(isWaiting);
    return () => onWait(false);
  }, [isWaiting, onWait]);

  const arrived = useRef(0);
  const take = useEffectEvent(() => {
    for (const { id, state } of queue.uploads.values()) {
      if (state.kind !== "done") continue;
      arrived.current++;
      onAdd(state.result);
      queue.remove([id]);
    }
  });
  useEffect(() => take(), [byId]);

  const tell = useEffectEvent(() => {
    const count = arrived.current;
    arrived.current = 0;
    if (count === 1) toast.success(t("applets.runtimeInputs.uploadSuccess"));
    if (count > 1) toast.success(t("applets.runtimeInputs.uploadMultipleSuccess", { count }));
    const failures = uploads.flatMap(({ file, state }) =>
      state.kind === "failed" ? `${file.name}: ${failureText(state.error, t)}` : [],
    );
    if (failures.length > 0) {
      toast.error(t("applets.runtimeInputs.uploadFailed", { error: failures.join("; ") }));
    }
  });
  useEffect(() => {
    if (!isWaiting) tell();
  }, [isWaiting]);

  return { queue, uploads };
}
