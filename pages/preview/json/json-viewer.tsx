import { useMemo } from "react";
import { useShareOfLists } from "#/pages/kit/in-steps";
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

export interface TreeOptions extends JsonViewerOptions {
  /** What it holds is drawn when it comes into sight. */
  readonly isLarge: boolean;
}

interface JsonViewerProps extends JsonViewerOptions {
  readonly data: unknown;
  /** What is outermost can't be folded. */
  readonly disableTopLevelExpand?: boolean;
}

/** Data as a tree that one folds and unfolds. */
export function JsonViewer({ data, disableTopLevelExpand = false, ...options }: JsonViewerProps) {
  const most = useShareOfLists(mostDrawnAtOnce);
  const isLarge = useMemo(() => holdsMore(data, most), [data, most]);
  return (
    <div className={styles.tree}>
      <JsonNode
        value={data}
        level={0}
        isLast
        isFixed={disableTopLevelExpand}
        options={{ ...options, isLarge }}
      />
    </div>
  );
}

const mostDrawnAtOnce = 1000;

/** Tells whether there are more values than so many in one. */
function holdsMore(data: unknown, most: number): boolean {
  const rest = [data];
  for (let count = 0; rest.length > 0; count++) {
    if (count + rest.length > most) return true;
    const value = rest.pop();
    if (Array.isArray(value) && value.length > most) return true; // the loop would write millions of places down first
    if (typeof value === "object" && value !== null) {
      for (const key in value) if (rest.push((value as Record<string, unknown>)[key]) > most) return true;
    }
  }
  return false;
}
