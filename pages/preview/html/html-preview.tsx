import clsx from "clsx";
import { useState } from "react";
import { shownHost } from "#/base/foreign-text/shown-host";
import type { ForeignFile } from "#/pages/client/foreign-document";
import { openForeignWindow } from "#/pages/client/foreign-window";
import { isOwnService } from "#/pages/client/own-address";
import { saveToService } from "#/pages/client/save-to/page-save-to";
import { Button } from "#/pages/kit/button";
import { ForeignFrame, useColorScheme } from "#/pages/kit/foreign-frame";
import { StartOnClick } from "#/pages/kit/start-on-click";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { sayWhereSaved } from "../files/say-where-saved";
import { PageCard, pageHeight } from "./page-card";
import styles from "./html-preview.module.css";

interface HtmlPreviewProps {
  /** A whole document, from anybody. */
  readonly html: string;
}

/** What is cut off by less isn't worth a button. */
const hardlyMore = 10;

/** More would cover the page that asks for them. It asks for the next ones once it has these. */
const mostHosts = 8;

/** The places that the user has let a document reach, until the program ends. */
const letIn = new Map<string, readonly string[]>();

/** A page that came as a text. It runs held in a frame, and reaches other places when the user lets it. */
export function HtmlPreview({ html }: HtmlPreviewProps) {
  return <HtmlPage key={html} html={html} />;
}

function HtmlPage({ html }: HtmlPreviewProps) {
  const t = useTranslate();
  const saving = useAction();
  const colorScheme = useColorScheme(html);
  const title = t("chat.iframe.header-title");
  const [height, setHeight] = useState(0);
  /** A page may grow with its frame, so that what it needs is measured once. */
  const [expandedHeight, setExpandedHeight] = useState<number>();
  const [network, setNetwork] = useState(letIn.get(html) ?? []);
  const [refused, setRefused] = useState<readonly string[]>([]);

  function noteRefused(origin: string): void {
    if (origin === location.origin || isOwnService(origin)) return; // files beside it, which nobody has
    setRefused((known) => (known.includes(origin) ? known : [...known, origin].slice(0, mostHosts)));
  }
  function letThemIn(): void {
    const reachable = [...network, ...refused];
    letIn.set(html, reachable);
    setNetwork(reachable);
    setRefused([]);
  }

  const saveFile = ({ name, address }: ForeignFile) =>
    void saving.run(async () => sayWhereSaved(await saveToService.save("media", address, name), "file", t), {
      failed: t("chat.file-preview.failed"),
    });

  const hosts = refused.map(shownHost).join(", ");
  const isExpanded = expandedHeight !== undefined;
  const isCut = !isExpanded && height > pageHeight + hardlyMore;
  return (
    <PageCard
      title={title}
      onOpen={() => void openForeignWindow(title, { html, network, colorScheme }, saveFile)}
    >
      <div className={styles.page} style={{ height: expandedHeight ?? pageHeight }}>
        <StartOnClick code={html}>
          <ForeignFrame
            html={html}
            title={title}
            network={network}
            onHeight={setHeight}
            onRefused={noteRefused}
            onFile={saveFile}
          />
        </StartOnClick>
        {(isCut || hosts) && (
          <div className={clsx(styles.foot, isCut && styles.cut)}>
            {hosts && (
              <Button small icon="i-hugeicons:cloud-download" className={styles.hosts} onClick={letThemIn}>
                {t("chat.iframe.load", { hosts })}
              </Button>
            )}
            {isCut && (
              <Button small onClick={() => setExpandedHeight(height)}>
                {t("expand")}
              </Button>
            )}
          </div>
        )}
      </div>
      {isExpanded && (
        <Button small block variant="quiet" onClick={() => setExpandedHeight(undefined)}>
          {t("collapse")}
        </Button>
      )}
    </PageCard>
  );
}
