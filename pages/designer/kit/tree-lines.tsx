import styles from "./tree-lines.module.css";

interface TreeLinesProps {
  /**
   * A character for each level above a row: "|" where the line of that level goes on below the row, and a blank elsewhere.
   * The last one is the row's own, which a line always reaches.
   */
  readonly level: string;
  readonly isLast: boolean;
}

/** The lines that join a row to its parent. */
export function TreeLines({ level, isLast }: TreeLinesProps) {
  return Array.from(level, (line, index) => {
    const isOwn = index === level.length - 1;
    const decorator = isOwn ? 2 : line === "|" ? 1 : 0;
    return (
      <span
        key={index}
        className={styles.line}
        data-decorator={decorator}
        data-last={(isOwn && isLast) || undefined}
      />
    );
  });
}
