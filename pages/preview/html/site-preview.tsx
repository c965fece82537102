import { isWebAddress } from "#/base/web-address";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import type { PreviewKind } from "../preview-kind";
import { PageCard, pageHeight } from "./page-card";
import styles from "./site-preview.module.css";

/** What a site may do in its frame. It keeps its own origin, so that it finds its own storage and cookies there. */
const rights = [
  "allow-downloads",
  "allow-forms",
  "allow-modals",
  "allow-orientation-lock",
  "allow-pointer-lock",
  "allow-popups",
  "allow-popups-to-escape-sandbox",
  "allow-presentation",
  "allow-same-origin",
  "allow-scripts",
].join(" ");

/** A page of another site, by its address. One of our own would have the rights of this page. */
export const sitePreview: PreviewKind = (address, { kind }) => {
  if (!isWebAddress(address) || new URL(address).origin === location.origin) return undefined;
  const { host } = new URL(address);
  const isAlone = kind === "alone";
  const frame = (
    <iframe
      src={address}
      title={host}
      sandbox={rights}
      referrerPolicy="no-referrer"
      className={styles.site}
      style={{ height: isAlone ? "100%" : pageHeight }}
    />
  );
  if (isAlone) return { view: frame };
  return {
    view: (
      <PageCard title={host} onOpen={() => openInNewTab(address)}>
        {frame}
      </PageCard>
    ),
  };
};
