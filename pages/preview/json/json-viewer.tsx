import { JsonNode } from "./json-node";
import type { TextPiece } from "./text-links";
import styles from "./json-viewer.module.css";

export interface JsonViewerOptions {
  /** Tells what is open at first. The outermost has the level 0. */
  readonly shouldExpandNode?: (level: number, value: object, field: string | number | undefined) => boolean;
  /** Texts show so many characters until one wants more. */
  readonly stringTruncateLength?: number;
  /** Hears of clicks on secrets. */
  readonly onZVTagClick?: (kind: string, value: string) => void;
  /** Addresses and paths within texts lead there. Without it they are only text. */
  readonly onLinkClick?: (href: string) => void;
  /** Tells which addresses and paths these are; by default also places in code. */
  readonly splitLinks?: (text: string) => readonly TextPiece[];
  /** Answers how to show a file of the tools in its folder, if it lies on this machine. */
  readonly revealInOS?: (path: string) => (() => void) | undefined;
}

interface JsonViewerProps extends JsonViewerOptions {
  readonly data: unknown;
  /** What is outermost can't be folded. */
  readonly disableTopLevelExpand?: boolean;
}

/** Data as a tree that one folds and unfolds. */
export function JsonViewer({ data, disableTopLevelExpand = false, ...options }: JsonViewerProps) {
  return (
    <div className={styles.tree}>
      <JsonNode value={data} level={0} isLast isFixed={disableTopLevelExpand} options={options} />
    </div>
  );
}
