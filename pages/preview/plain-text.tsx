import clsx from "clsx";
import { endlessWord } from "#/base/foreign-text/endless-word";
import { drawingWeight, mostInField } from "#/base/foreign-text/field-weight";
import { asCode } from "#/base/foreign-text/written-order";
import { InSteps } from "#/pages/kit/in-steps";
import { Note } from "#/pages/kit/note";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./plain-text.module.css";

interface PlainTextProps {
  readonly text: string;
  /** What stands above it has said so already. */
  readonly continues?: boolean | undefined;
}

/** A text that nobody could read with all that it means to show, and says so. */
export function PlainText({ text, continues = false }: PlainTextProps) {
  const t = useTranslate();
  return (
    <div className={styles.plain}>
      {!continues && <Note>{t("preview.plain")}</Note>}
      <div className={styles.text}>
        <TextLines text={asCode(text)} />
      </div>
    </div>
  );
}

const longestWhole = 5000;

/** A hundred lines, or a part of one that never ends. */
const piece = /(?:[^\n]{0,1000}\n){1,100}|[^\n]{1,5000}\n?/gu; // a point would leave other ends of lines away

/** Of more pieces, those out of sight cost nothing. As long as one doesn't see a long line, it can't be moved to its end. */
const mostDrawn = 20;

/** Each costs a little wherever it is. */
const piecesAtOnce = 2000;

/** No page is so long that one could come to the lines behind a million others: browsers draw all of those at once. */
const mostPieces = 10_000;

/** Long text comes in pieces, so that new lines leave those above them as they are. */
export function TextLines({ text: written }: { readonly text: string }) {
  const text = written.replaceAll(/\r(?!\n)/g, "\n"); // browsers show no end of a line there
  if (text.length <= longestWhole) {
    return endlessWord.test(text) ? <span className={styles.unparted}>{text}</span> : text;
  }
  const pieces = text.match(piece) ?? [];
  const isLong = pieces.length > mostDrawn || drawingWeight(text) > mostInField;
  return (
    <>
      <InSteps
        items={pieces.slice(0, mostPieces)}
        lines={100}
        step={piecesAtOnce}
        draw={(lines, index) => (
          <span
            key={index}
            className={clsx(styles.lines, isLong && styles.long, endlessWord.test(lines) && styles.unparted)}
          >
            {lines}
          </span>
        )}
      />
      {pieces.length > mostPieces && "…"}
    </>
  );
}
