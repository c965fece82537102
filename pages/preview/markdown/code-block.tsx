import { type ReactNode, useMemo } from "react";
import { CopyButton } from "#/pages/kit/copy-button";
import { lazyModule } from "#/pages/kit/lazy-module";
import styles from "./code-block.module.css";

const useHighlighter = lazyModule(() => import("./highlighter"));

/** Colours for more than this would hold the page up. */
const longestHighlighted = 50_000;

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
  const isHighlighted = !isOpen && language !== "" && code.length <= longestHighlighted;
  const highlighter = useHighlighter(isHighlighted);
  const markup = useMemo(
    () => (isHighlighted ? highlighter?.highlight(code, language.toLowerCase()) : undefined),
    [highlighter, isHighlighted, code, language],
  );
  return (
    <div className={styles.block}>
      <div className={styles.head}>
        <span>{title}</span>
        <CopyButton read={() => code} className={styles.copy} />
      </div>
      <pre className={styles.code} tabIndex={0}>
        {markup === undefined ? (
          <code>{linesOf(code)}</code>
        ) : (
          <code dangerouslySetInnerHTML={{ __html: markup }} />
        )}
      </pre>
    </div>
  );
}

/** Long code comes in pieces of a hundred lines, so that new lines leave those above them as they are. */
function linesOf(code: string): ReactNode {
  const pieces = code.match(/(?:.*\n){1,100}|.+/g) ?? [];
  if (pieces.length < 2) return code;
  return pieces.map((piece, index) => (
    <span key={index} className={styles.lines}>
      {piece}
    </span>
  ));
}
