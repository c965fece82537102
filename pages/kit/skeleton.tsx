import styles from "./skeleton.module.css";

interface SkeletonProps {
  /** How many lines of text stand here later. */
  readonly lines?: number;
}

/** Keeps the place of text that loads. It stays blank for a moment, since most loads are over by then. */
export function Skeleton({ lines = 3 }: SkeletonProps) {
  return (
    <div className={styles.skeleton} aria-hidden>
      {Array.from({ length: lines }, (_, index) => (
        <div key={index} className={styles.line} />
      ))}
    </div>
  );
}
