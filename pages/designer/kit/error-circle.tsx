/*
 * Draws an error icon that has its message as accessible name and tooltip; it takes the keyboard
 * focus only when there is a message to read.
 */
import clsx from "clsx";
import { tooltipProps } from "./tooltip-props";
import styles from "./error-circle.module.css";

interface ErrorCircleProps {
  readonly message?: string | undefined;
  readonly className?: string;
}

/** Marks where something is wrong, and says what. */
export function ErrorCircle({ message, className }: ErrorCircleProps) {
  return (
    <i
      role="img"
      aria-label={message}
      tabIndex={message ? 0 : undefined}
      className={clsx("i-codicon:error", styles.icon, className)}
      {...tooltipProps(message, "top")}
    />
  );
}
