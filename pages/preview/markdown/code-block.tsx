import { useEffect, useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { CopyButton } from "#/pages/kit/copy-button";
import { TextLines } from "../plain-text";
import { codeColours } from "./code-colours";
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
export function CodeBlock({ code, language, title = language, isOpen = false }: CodeBlockProps) {
  const written = `${language.toLowerCase()}\n${code}`;
  const isColoured = !isOpen && language !== "" && written.length <= longestColoured;
  const markup = useColours(isColoured ? written : undefined);
  return (
    <div className={styles.block}>
      <div className={styles.head}>
        <span>{shownLine(title)}</span>
        <CopyButton read={() => code} className={styles.copy} />
      </div>
      <pre className={styles.code} tabIndex={0}>
        {!markup ? (
          <code>
            <TextLines text={code} />
          </code>
        ) : (
          <code dangerouslySetInnerHTML={{ __html: markup }} />
        )}
      </pre>
    </div>
  );
}

/** Colours that were found are there at once when the code comes into sight again. */
function useColours(written: string | undefined): string | null | undefined {
  const [, showColours] = useState<string | null>();
  const markup = written === undefined ? undefined : codeColours.peek(written);
  const isMissing = markup === undefined;
  useEffect(() => {
    if (isMissing && written !== undefined) void codeColours.get(written).then(showColours);
  }, [isMissing, written]);
  return markup;
}
