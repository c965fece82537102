import type { CSSProperties, ReactNode } from "react";
import { Button } from "./button";
import { ResizeHandle } from "./resize-handle";
import styles from "./list-and-detail.module.css";

interface ListAndDetailProps {
  /** What the list holds. */
  readonly label: string;
  /** Stays above the list. */
  readonly head?: ReactNode;
  readonly list: ReactNode;
  readonly detailLabel: string | undefined;
  /** In a narrow window the detail takes the list's place, and a button leads back. */
  readonly isDetailOpen: boolean;
  /** Absent where the detail itself leads to the list. */
  readonly back?: string;
  readonly onBack?: () => void;
  /** The detail needs the list's room in a wider window, too. */
  readonly isListFolded?: boolean;
  /** Of the list, in pixels, where the user may choose it. */
  readonly width?: number;
  readonly onResize?: (width: number) => void;
  readonly children: ReactNode;
}

/** A list and what its current row stands for, side by side. A narrow window shows one of the two. */
export function ListAndDetail(props: ListAndDetailProps) {
  const { label, head, list, detailLabel, isDetailOpen, back, onBack, width, onResize, children } = props;
  const { isListFolded = false } = props;
  return (
    <div
      className={styles.place}
      style={width === undefined ? undefined : ({ "--list-width": `${width}px` } as CSSProperties)}
    >
      <div
        className={styles.columns}
        data-detail={isDetailOpen || undefined}
        data-folded={isListFolded || undefined}
      >
        <section className={styles.list} aria-label={label}>
          {head && <div className={styles.head}>{head}</div>}
          <div className={styles.rows}>{list}</div>
          {width !== undefined && onResize && (
            <ResizeHandle className={styles.edge} label={label} offset={width} onChange={onResize} />
          )}
        </section>
        <section className={styles.detail} aria-label={detailLabel}>
          {onBack && (
            <Button variant="quiet" icon="i-hugeicons:arrow-left-01" className={styles.back} onClick={onBack}>
              {back}
            </Button>
          )}
          {children}
        </section>
      </div>
    </div>
  );
}

interface NoListProps {
  readonly isLoading: boolean;
  readonly children: ReactNode;
}

/** In the place of both while the list has no rows: what loads stands where they will. */
export function NoList({ isLoading, children }: NoListProps) {
  return (
    <div className={styles.empty} data-loading={isLoading || undefined}>
      {children}
    </div>
  );
}
