import { type CSSProperties, useEffect, useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { asCode } from "#/base/foreign-text/written-order";
import { CopyButton } from "#/pages/kit/copy-button";
import { TextLines } from "../plain-text";
import { codeColours } from "./code-colours";
import type { ColouredPiece } from "./coloured-pieces";
import styles from "./code-block.module.css";

/** More of them would take long to draw. */
const longestColoured = 50_000;

interface CodeBlockProps {
  readonly code: string;
  /** As it was named with the code, if at all. */
  readonly language: string;
  /** Stands over the code; by default the language does. */
  readonly title?: string;
  /** More code is on its way. */
  readonly isOpen?: boolean;
}

/** Code in its colours, once it is complete. */
export function CodeBlock({ code: written, language, title = language, isOpen = false }: CodeBlockProps) {
  const code = asCode(written);
  const named = `${language.toLowerCase()}\n${code}`;
  const isColoured = !isOpen && language !== "" && named.length <= longestColoured;
  const pieces = useColours(isColoured ? named : undefined);
  return (
    <div className={styles.block}>
      <div className={styles.head}>
        <span>{shownLine(title)}</span>
        <CopyButton read={() => code} className={styles.copy} />
      </div>
      <pre className={styles.code} tabIndex={0}>
        <code>
          {pieces?.map(({ markup, lines }, index) => (
            <span
              key={index}
              className={pieces.length > 1 ? styles.piece : undefined}
              style={{ "--lines": lines } as CSSProperties}
              dangerouslySetInnerHTML={{ __html: markup }}
            />
          )) ?? <TextLines text={code} />}
        </code>
      </pre>
    </div>
  );
}

/** Colours that were found are there at once when the code comes into sight again. */
function useColours(written: string | undefined): readonly ColouredPiece[] | null | undefined {
  const [, showColours] = useState<readonly ColouredPiece[] | null>();
  const pieces = written === undefined ? undefined : codeColours.peek(written);
  const isMissing = pieces === undefined;
  useEffect(() => {
    if (isMissing && written !== undefined) void codeColours.get(written).then(showColours);
  }, [isMissing, written]);
  return pieces;
}
