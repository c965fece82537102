import { useEffect } from "react";
import { shownAddress } from "#/base/foreign-text/shown-address";
import { shownLine } from "#/base/foreign-text/shown-line";
import { posixPath } from "#/base/posix-path";
import { detectMediaKind } from "#/pages/client/media-kind";
import { pageSignals } from "#/pages/client/page-signals";
import { Button } from "#/pages/kit/button";
import { CopyButton } from "#/pages/kit/copy-button";
import { Note } from "#/pages/kit/note";
import { Skeleton } from "#/pages/kit/skeleton";
import { useLoaded } from "#/pages/kit/use-loaded";
import { useTranslate } from "#/pages/kit/use-translate";
import { AttachmentView } from "#/pages/preview/files/attachment-view";
import { wantAddress } from "#/pages/preview/wanted-addresses";
import { WebLink } from "#/pages/preview/web-link";
import { useWebStore } from "#/pages/session/web-store-provider";
import { shownCloudFiles } from "#/pages/storage/cloud-file-links";
import { isStoredFile } from "./result-links";
import styles from "./task-result.module.css";

/** What a link in a result leads to: a picture, a film or a sound as itself, another file by its name, a page as a link. */
export function ResultFile({ address }: { readonly address: string }) {
  if (isStoredFile(address)) return <StoredFile path={address} />;
  const kind = detectMediaKind(address);
  const isPage = kind === "file" && !posixPath.extname(new URL(address).pathname);
  return (
    <div className={styles.file}>
      {isPage ? (
        <WebLink url={address}>{shownAddress(address)}</WebLink>
      ) : (
        <AttachmentView attachment={{ url: address }} />
      )}
      {kind !== "image" && <CopyButton read={() => address} />}
    </div>
  );
}

/**
 * One of the user's own cloud files. Its link works for an hour only, so it is made when the file is shown, and anew for
 * whoever comes back later than that.
 */
function StoredFile({ path }: { readonly path: string }) {
  const t = useTranslate();
  const { value: url, error, retry } = useLoaded(shownCloudFiles(useWebStore()), path);
  useEffect(() => pageSignals.onReturn(retry), [retry]);
  const name = posixPath.basename(path); // "#" and "?" belong to it
  if (url) {
    wantAddress(url); // it is theirs, also where the storage lies in their own network
    return <AttachmentView attachment={{ url, name }} />;
  }
  if (error === undefined) return <Skeleton lines={1} />;
  return (
    <Note
      tone="danger"
      title={shownLine(name)}
      action={
        <Button small onClick={retry}>
          {t("refresh")}
        </Button>
      }
    >
      {t("chat.file-preview.failed")}
    </Note>
  );
}
