/*
 * Draws one text of the tree with its quotes, links and buttons. The text, or a long beginning of
 * it, is split into pieces that are plain or have an `href`, and a long text's pieces are then cut
 * to the length to show. Splitting has to come before cutting, so that a link cut short in sight
 * keeps its address. Copying takes the full text, whatever is shown.
 */
import { useState } from "react";
import { InSteps } from "#/pages/kit/in-steps";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { TextLines } from "../plain-text";
import type { JsonViewerOptions } from "./json-viewer";
import { splitBeginning, splitTextLinks, type TextPiece } from "./text-links";
import styles from "./json-viewer.module.css";

const longestAddress = 10_000;

interface JsonTextProps {
  readonly text: string;
  readonly options: JsonViewerOptions;
}

/** A text in its quotes. Of a long one only the beginning is there until one wants more. */
export function JsonText({ text, options }: JsonTextProps) {
  const { stringTruncateLength = 300, onLinkClick, splitLinks = splitTextLinks, revealInOS } = options;
  const t = useTranslate();
  const copy = useCopy();
  const [isWhole, setWhole] = useState(false);
  // The quotes count as well: at the default of 300, a text of 298 characters fits and one of 299
  // is long.
  const isLong = text.length + 2 > stringTruncateLength;
  // A line and a column may follow.
  const [, path] = /^(\/zavik-driver\/.+?)(?::\d+){0,3}$/.exec(text) ?? [];
  // For "/zavik-driver/a.txt:12:5" the path is "/zavik-driver/a.txt". What `revealInOS` returns
  // becomes the click handler, and if it returns nothing there is no button.
  const reveal = path && revealInOS?.(path);
  const isCut = isLong && !isWhole;
  // Where it is cut, a link still leads to its whole address.
  const read = isCut ? text.slice(0, stringTruncateLength + longestAddress) : text;
  // Without `onLinkClick` nothing is split, so no piece has an `href` and none becomes a button.
  const pieces = [
    { text: '"' },
    ...(onLinkClick ? splitBeginning(read, splitLinks) : [{ text: read }]),
    { text: '"' },
  ];
  const shown = isCut ? firstCharacters(pieces, stringTruncateLength) : pieces;
  return (
    <>
      <span className={styles.text}>
        <InSteps
          items={shown}
          draw={(piece, index) =>
            piece.href === undefined ? (
              <TextLines key={index} text={piece.text} />
            ) : (
              <button
                key={index}
                type="button"
                className={styles.link}
                onClick={() => onLinkClick?.(piece.href!)}
              >
                {piece.text}
              </button>
            )
          }
        />
      </span>
      {reveal && (
        <span className={styles.actions}>
          <button
            type="button"
            aria-label={t("jsonViewer.revealInOS")}
            title={t("jsonViewer.revealInOS")}
            onClick={reveal}
          >
            <i className="i-hugeicons:folder-01" aria-hidden />
          </button>
        </span>
      )}
      {isLong && (
        <span className={styles.actions}>
          <button type="button" onClick={() => void copy(text)}>
            {t("copy")}
          </button>
          |
          <button type="button" onClick={() => setWhole(!isWhole)}>
            {t(isWhole ? "showLess" : "showMore")}
          </button>
        </span>
      )}
    </>
  );
}

/**
 * `rest` runs down across the pieces in their order, and a piece that is left without text is
 * dropped. With a count of 5, the pieces `"`, `abc`, `defg` and `"` give `"`, `abc` and `d`: the
 * opening quote uses up one character, and the closing one falls away.
 */
function firstCharacters(pieces: readonly TextPiece[], count: number): readonly TextPiece[] {
  let rest = count;
  return pieces.flatMap((piece) => {
    const text = piece.text.slice(0, rest);
    rest -= text.length;
    return text ? [{ ...piece, text }] : [];
  });
}
