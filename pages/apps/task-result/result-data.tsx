/*
 * Shows what a block has given. A record with entries becomes a list of named outputs, and
 * anything else, an empty record too, is drawn as a single value. Strings go to a text view that
 * cuts long ones, the rest to a tree; both find links in the same way and open them through the
 * same function.
 */
import clsx from "clsx";
import { useMemo, useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { isRecord } from "#/base/is-record";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { FaultBoundary } from "#/pages/kit/fault-boundary";
import { InSteps } from "#/pages/kit/in-steps";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { JsonViewer } from "#/pages/preview/json/json-viewer";
import { splitBeginning } from "#/pages/preview/json/text-links";
import { TextLines } from "#/pages/preview/plain-text";
import { useWebStore } from "#/pages/session/web-store-provider";
import { shownCloudFiles } from "#/pages/storage/cloud-file-links";
import { isStoredFile, splitResultLinks } from "./result-links";
import styles from "./task-result.module.css";

/** Longer texts would hold the page up; the rest comes when one wants it. */
const shownCharacters = 20_000;

/** These fill the room that a text has. */
const filledCharacters = 2000;

/** What a block has given, output by output: texts to read, everything else as a tree. */
export function ResultData({ data }: { readonly data: unknown }) {
  const outputs = isRecord(data) ? Object.entries(data) : [];
  if (outputs.length === 0) return <OutputValue value={data} />;
  return (
    <dl className={styles.outputs}>
      <InSteps holdsLists items={outputs} draw={drawOutput} lines={3} />
    </dl>
  );
}

/**
 * Stands outside the component, so it is the same function at each drawing. Every output has a
 * boundary of its own, so that one that fails to draw leaves the others standing.
 */
const drawOutput = ([handle, value]: readonly [string, unknown]) => (
  <div key={handle}>
    <dt>{shownLine(handle)}</dt>
    <dd>
      <FaultBoundary>
        <OutputValue value={value} />
      </FaultBoundary>
    </dd>
  </div>
);

/**
 * Only a bare string is read as text. Strings inside a list or record stay in the tree, which
 * starts with its first two levels open.
 */
function OutputValue({ value }: { readonly value: unknown }) {
  const open = useOpenLink();
  if (typeof value === "string") return <OutputText text={value} onLinkClick={open} />;
  return (
    <JsonViewer
      data={value}
      shouldExpandNode={(level) => level < 2}
      splitLinks={splitResultLinks}
      onLinkClick={open}
    />
  );
}

interface OutputTextProps {
  readonly text: string;
  readonly onLinkClick: (href: string) => void;
}

function OutputText({ text, onLinkClick }: OutputTextProps) {
  const t = useTranslate();
  const [isWhole, setWhole] = useState(false);
  // A text of exactly 20,000 characters is still shown whole. Once somebody has asked for more,
  // later texts in the same place aren't cut either.
  const isCut = !isWhole && text.length > shownCharacters;
  // The cut comes before the search for links, so the hidden part of a long text costs nothing
  // until it is wanted.
  const pieces = useMemo(
    () => splitBeginning(isCut ? text.slice(0, shownCharacters) : text, splitResultLinks),
    [isCut, text],
  );
  // The tab index lets the box be reached and scrolled by keyboard. Its style for long texts
  // starts above 2000 characters, well before anything is cut: one of 5000 is styled as long, yet
  // complete.
  return (
    <div className={clsx(styles.text, text.length > filledCharacters && styles.long)} tabIndex={0}>
      <InSteps
        items={pieces}
        draw={({ text: piece, href }, index) =>
          href === undefined ? (
            <TextLines key={index} text={piece} />
          ) : (
            <button key={index} type="button" onClick={() => onLinkClick(href)}>
              {shownLine(piece)}
            </button>
          )
        }
      />
      {isCut && (
        <button type="button" onClick={() => setWhole(true)}>
          … {t("showMore")}
        </button>
      )}
    </div>
  );
}

/** Leads to the web, and to the user's own files by a link that is signed for it. */
function useOpenLink(): (href: string) => void {
  const webStore = useWebStore();
  const { run } = useAction();
  return (href) => {
    // A web address opens at once. A stored file is known only by its path, which a browser can't
    // open, so a link has to be fetched for it first.
    if (!isStoredFile(href)) return openInNewTab(href);
    void run(async () => openInNewTab(await shownCloudFiles(webStore).get(href)));
  };
}
