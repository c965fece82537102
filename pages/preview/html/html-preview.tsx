/*
 * Runs an HTML text in a frame within a card, or in a window of its own. The frame reports three
 * things: its height, which decides whether "expand" is offered; the origins it was refused, which
 * gather until the user lets them in; and files, which are saved and announced. What was let in is
 * kept outside the component by the page's text, and a page that is shown again starts with it.
 */
import clsx from "clsx";
import { useState } from "react";
import type { ForeignFile } from "#/pages/client/foreign-documents/foreign-document";
import { openForeignWindow } from "#/pages/client/foreign-documents/foreign-window";
import { letReach, namesOf, reachableFrom, withWanted } from "#/pages/client/foreign-documents/wanted-hosts";
import { saveToService } from "#/pages/client/save-to/page-save-to";
import { unhurried } from "#/pages/client/unhurried";
import { Button } from "#/pages/kit/button";
import { ForeignFrame, useColorScheme } from "#/pages/kit/foreign-frame";
import { StartOnClick } from "#/pages/kit/start-on-click";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { WhenSeen } from "#/pages/kit/when-seen";
import { sayWhereSaved } from "../files/say-where-saved";
import { PageCard, pageHeight } from "./page-card";
import styles from "./html-preview.module.css";

interface HtmlPreviewProps {
  /** A whole document, from anybody. */
  readonly html: string;
}

/** What is cut off by less isn't worth a button. */
const hardlyMore = 10;

/** A page that came as a text. It runs held in a frame, and reaches other places when the user lets it. */
export function HtmlPreview({ html }: HtmlPreviewProps) {
  // The key makes another text a new page, so that height, expansion, refusals and allowed hosts
  // don't pass from one to the next.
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
  // Read once, when the page is mounted, which is enough because another text mounts a new one.
  const [network, setNetwork] = useState(() => reachableFrom(html));
  const [refused, setRefused] = useState<readonly string[]>([]);

  // Emptying `refused` takes the button away; an origin that is refused later brings it back with
  // only the new names.
  function letThemIn(): void {
    setNetwork(letReach(html, refused));
    setRefused([]);
  }

  // Serves the frame in the card and the separate window alike, so a file from either is saved and
  // announced the same way.
  const saveFile = ({ name, address }: ForeignFile) =>
    void saving.run(async () => sayWhereSaved(await saveToService.save("media", address, name), "file", t), {
      failed: t("chat.file-preview.failed"),
    });

  const offer = (hosts: string) => t("chat.iframe.load", { hosts });
  const isExpanded = expandedHeight !== undefined;
  // With 451 and 10, a page of 461 shows no button and one of 462 does. Expanding copies the
  // height of that moment, so later reports change `height` but not the expanded size.
  const isCut = !isExpanded && height > pageHeight + hardlyMore;
  return (
    <PageCard
      onOpen={() => void openForeignWindow(title, { html, colorScheme }, { onFile: saveFile, offer })}
    >
      <div className={styles.page} style={{ height: expandedHeight ?? pageHeight }}>
        {/* Each page takes a process of its own. */}
        <WhenSeen isFarOff lines={15}>
          <StartOnClick code={html}>
            <ForeignFrame
              html={html}
              title={title}
              network={network}
              onHeight={setHeight}
              onRefused={(origin) => setRefused((known) => withWanted(known, origin))}
              onFile={saveFile}
            />
          </StartOnClick>
        </WhenSeen>
        {(isCut || refused.length > 0) && (
          <div className={clsx(styles.foot, isCut && styles.cut)}>
            {refused.length > 0 && (
              <Button
                key={String(isCut)} // "Expand" moves it, so it counts as new
                ref={unhurried}
                small
                icon="i-hugeicons:cloud-download"
                className={styles.hosts}
                onClick={letThemIn}
              >
                {offer(namesOf(refused))}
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
