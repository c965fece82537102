import { useEffect, useState } from "react";
import { TaskQueue } from "#/base/task-queue";
import { timeLimit } from "#/base/time-limit";
import { isWebAddress } from "#/base/web-address";
import { hostServices } from "#/pages/client/host-services";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { nearbyPlace } from "#/pages/client/own-address";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { FileButtons } from "./file-buttons";
import { FileCard } from "./file-card";
import type { FilePlace } from "./use-file-actions";

interface FileViewProps extends FilePlace {
  /** In bytes, where it is known. */
  readonly size: number | undefined;
  /** The server may be asked for the size. */
  readonly asksForSize: boolean;
}

/**
 * A file by its name. One on the user's machine, or so the text of a model may only say, is opened by the host, which
 * gives documents and media to their programs, and shows whatever else it is in its folder.
 */
export function FileView({ address, name, size, asksForSize }: FileViewProps) {
  const t = useTranslate();
  const { run } = useAction();
  const isOnWeb = isWebAddress(address);
  const toldSize = useToldSize(
    address,
    isOnWeb && asksForSize && size === undefined && !nearbyPlace(address),
  );
  const host = hostServices?.host;
  const openHere =
    host && (() => void run(() => host.openPath(address), { failed: t("chat.file-preview.failed") }));
  return (
    <FileCard
      name={name}
      address={address}
      size={size ?? toldSize}
      onOpen={isOnWeb ? () => openInNewTab(address) : openHere}
    >
      <FileButtons address={address} name={name} />
    </FileCard>
  );
}

/** The browser refuses thousands at once, and with them what the page itself needs when it is opened anew. */
const questions = new TaskQueue(20);
const longestWaitMs = 10_000;

/** The size that a server tells of a file, if it does. */
function useToldSize(address: string, isNeeded: boolean): number | undefined {
  const [size, setSize] = useState<number>();
  useEffect(() => {
    if (!isNeeded) return;
    const request = new AbortController();
    void questions.enqueue(async () => {
      if (!request.signal.aborted) setSize(await askForSize(address, request.signal));
    });
    return () => request.abort();
  }, [address, isNeeded]);
  return size;
}

async function askForSize(address: string, isOver: AbortSignal): Promise<number | undefined> {
  const signal = AbortSignal.any([isOver, timeLimit(longestWaitMs)]);
  try {
    const { ok, headers } = await fetch(address, { method: "HEAD", signal });
    return (ok && Number(headers.get("content-length"))) || undefined;
  } catch {
    return undefined; // the card does without it
  }
}
