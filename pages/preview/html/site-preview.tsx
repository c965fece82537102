import { isWebAddress } from "#/base/web-address";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import type { PreviewKind } from "../preview-kind";
import { PageCard, pageHeight } from "./page-card";
import styles from "./site-preview.module.css";

/**
 * What a site may do in its frame. It keeps its own origin, and finds its storage and cookies there. It opens no windows
 * and starts no downloads: a desktop window has no guard against those for which nobody has clicked.
 */
const rights = "allow-forms allow-same-origin allow-scripts";

/** A page of another site, by its address. One of our own would have the rights of this page. */
export const sitePreview: PreviewKind = (address) => {
  if (!isWebAddress(address) || new URL(address).origin === location.origin) return undefined;
  const { host } = new URL(address);
  return {
    view: (
      <PageCard title={host} onOpen={() => openInNewTab(address)}>
        <iframe
          src={address}
          title={host}
          sandbox={rights}
          referrerPolicy="no-referrer"
          className={styles.site}
          style={{ height: pageHeight }}
        />
      </PageCard>
    ),
  };
};
