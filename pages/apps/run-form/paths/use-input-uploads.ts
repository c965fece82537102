import { useEffect, useEffectEvent, useRef } from "react";
import type { Writable } from "#/base/cell";
import { failureText } from "#/pages/client/failure-text";
import { uploadInputFile } from "#/pages/client/uploads/upload-input-file";
import { type RunUpload, type Upload, UploadQueue } from "#/pages/client/uploads/upload-queue";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { EnteredValues } from "../input-values";

/** The files on their way into each input. They belong to what has been entered, and go on while another form shows. */
const queues = new WeakMap<Writable<EnteredValues>, Map<string, UploadQueue>>();

export function uploadsInto(entered$: Writable<EnteredValues>, handle: string): UploadQueue {
  const ofForm = queues.get(entered$) ?? new Map<string, UploadQueue>();
  queues.set(entered$, ofForm);
  const queue = ofForm.get(handle) ?? new UploadQueue(uploadForRun);
  ofForm.set(handle, queue);
  return queue;
}

const uploadForRun: RunUpload = (file, report, signal) => {
  const onProgress = (percent: number) => report({ kind: "uploading", percent });
  return uploadInputFile(file, { signal, onProgress });
};

export interface UploadEvents {
  /** Each file is told as soon as it has arrived, in any order. */
  readonly onAdd: (address: string) => void;
  /** Tells whether some are still on their way. */
  readonly onWait: (isWaiting: boolean) => void;
}

/** Follows the uploads for an input, and says how they went. Those that have arrived leave the list. */
export function useInputUploads(queue: UploadQueue, { onAdd, onWait }: UploadEvents): readonly Upload[] {
  const t = useTranslate();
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
  // What had failed before the field showed was told then.
  const hasWaited = useRef(false);
  useEffect(() => {
    if (isWaiting) hasWaited.current = true;
    else if (hasWaited.current) tell();
  }, [isWaiting]);

  return uploads;
}
