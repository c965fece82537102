import { type ComponentProps, type ReactNode, useId } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import styles from "./picture-card.module.css";

interface PictureCardProps extends ComponentProps<"button"> {
  readonly picture: ReactNode;
  readonly title: string;
  /** Stands beside the title, and is no part of the button. */
  readonly control?: ReactNode;
  /** Says more than the title, such as a text and marks below it. */
  readonly children: ReactNode;
}

/** Something that one knows by its picture. The whole card can be clicked. */
export function PictureCard({ picture, title, control, children, ...button }: PictureCardProps) {
  const aboutId = useId();
  return (
    <li className={styles.card}>
      {picture}
      <div className={styles.head}>
        <button type="button" className={styles.title} aria-describedby={aboutId} {...button}>
          {shownLine(title)}
        </button>
        {control}
      </div>
      <div id={aboutId} className={styles.about}>
        {children}
      </div>
    </li>
  );
}
