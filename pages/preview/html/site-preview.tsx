import { useEffect, useRef, useState } from "react";
import { shownHost } from "#/base/foreign-text/shown-host";
import type { Dispose } from "#/base/lifetime";
import { isWebAddress } from "#/base/web-address";
import { nothingAbove } from "#/pages/client/foreign-documents/foreign-document";
import { keepKeyboard } from "#/pages/client/foreign-documents/keep-keyboard";
import { watchBrowser } from "#/pages/client/foreign-documents/watch-browser";
import { watchMessages } from "#/pages/client/foreign-documents/watch-messages";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { StoppedContent } from "#/pages/kit/stopped-content";
import { LoadOnClick } from "../load-on-click";
import type { PreviewKind } from "../preview-kind";
import { PageCard, pageHeight } from "./page-card";
import styles from "./site-preview.module.css";

/**
 * What a site may do in its frame. It keeps its own origin, but begins there with neither cookies nor storage. It opens no
 * windows and starts no downloads: a desktop window has no guard against those for which nobody has clicked.
 */
const rights = "allow-forms allow-same-origin allow-scripts";

/** Any site can hold frames and pictures of our services, which would take the user's session for the user's own wish. */
const stranger = { credentialless: true };

/** Files that are dragged over the page are meant for it, and the site would keep what is dropped on its frame. */
function keepFiles(frame: HTMLIFrameElement): Dispose {
  const close = ({ dataTransfer }: DragEvent) => {
    if (dataTransfer?.types.includes("Files")) frame.style.pointerEvents = "none";
  };
  const open = () => {
    frame.style.pointerEvents = "";
  };
  addEventListener("dragenter", close, true);
  addEventListener("pointermove", open, true); // none comes while something is dragged
  return () => {
    removeEventListener("dragenter", close, true);
    removeEventListener("pointermove", open, true);
  };
}

function SiteFrame({ address, title }: { readonly address: string; readonly title: string }) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [stopped, setStopped] = useState<string>();
  useEffect(() => {
    if (!frame.current) return undefined;
    const stop = () => setStopped(address);
    const watches = [
      watchMessages(frame.current, stop),
      keepKeyboard(frame.current, stop),
      watchBrowser(stop),
      keepFiles(frame.current),
    ];
    return () => watches.forEach((end) => end());
  }, [address, stopped]);
  if (stopped === address) return <StoppedContent onStart={() => setStopped(undefined)} />;
  return (
    <div className="holds-frame">
      <iframe
        ref={frame}
        {...stranger}
        src={address}
        title={title}
        sandbox={rights}
        allow={nothingAbove}
        referrerPolicy="no-referrer"
        className={styles.site}
        style={{ height: pageHeight }}
      />
    </div>
  );
}

/** A page of another site, by its address. One of our own would have the rights of this page. */
export const sitePreview: PreviewKind = (address) => {
  if (!isWebAddress(address) || new URL(address).origin === location.origin) return undefined;
  const host = shownHost(address);
  return {
    view: (
      <PageCard onOpen={() => openInNewTab(address)}>
        <LoadOnClick address={address} isPicture={false} isFromText={false}>
          <SiteFrame address={address} title={host} />
        </LoadOnClick>
      </PageCard>
    ),
  };
};
