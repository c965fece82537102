import type { ReactNode } from "react";
import { CachedLoader } from "#/base/cached-loader";
import { useLoaded } from "#/pages/kit/use-loaded";
import { WhenSeen } from "#/pages/kit/when-seen";
import { MediaLine } from "../media/media-line";
import { readTextFile } from "../text-file";
import { HtmlPreview } from "./html-preview";
import { pageHeight } from "./page-card";
import styles from "./html-file.module.css";

interface HtmlFileProps {
  readonly address: string;
  readonly name: string;
  /** Stands there if the page can't be read. */
  readonly otherwise: ReactNode;
}

const pages = new CachedLoader(readTextFile, { capacity: 20 });

/**
 * A page that was sent as a file. It runs as one that came as a text, not with the rights of where it lies. An answer can bring
 * hundreds of long ones, so each is read when one comes near.
 */
export function HtmlFile(props: HtmlFileProps) {
  return (
    <WhenSeen isFarOff lines={20}>
      <ReadFile {...props} />
    </WhenSeen>
  );
}

function ReadFile({ address, name, otherwise }: HtmlFileProps) {
  const { value, error } = useLoaded(pages, address);
  if (value === undefined && error) return otherwise;
  return (
    <div className={styles.file}>
      {value === undefined ? (
        <div className={styles.place} style={{ height: pageHeight + 36 }} />
      ) : (
        <HtmlPreview html={value} />
      )}
      <MediaLine address={address} name={name} />
    </div>
  );
}
