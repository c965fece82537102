import { useEffect, useState } from "react";
import { isWebAddress } from "#/base/web-address";
import { hostServices } from "#/pages/client/host-services";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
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
  const toldSize = useToldSize(address, isOnWeb && asksForSize && size === undefined);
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

/** The size that a server tells of a file, if it does. */
function useToldSize(address: string, isNeeded: boolean): number | undefined {
  const [size, setSize] = useState<number>();
  useEffect(() => {
    if (!isNeeded) return;
    const request = new AbortController();
    fetch(address, { method: "HEAD", signal: request.signal }).then(
      ({ ok, headers }) => setSize((ok && Number(headers.get("content-length"))) || undefined),
      () => {}, // the card does without it
    );
    return () => request.abort();
  }, [address, isNeeded]);
  return size;
}
