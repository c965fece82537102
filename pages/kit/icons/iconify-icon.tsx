import clsx from "clsx";
import { useEffect, useEffectEvent, useReducer } from "react";
import { iconLibrary } from "./icon-library";
import styles from "./iconify-icon.module.css";

interface IconifyIconProps {
  readonly collection: string;
  readonly icon: string;
  /** The text's own colour when absent. Icons with several colours keep theirs. */
  readonly color?: string;
  readonly className?: string;
  /** Nobody has the icon. */
  readonly onError?: (error: unknown) => void;
}

/** One icon of a published set, as large as the text around it. */
export function IconifyIcon({ collection, icon: name, color, className, onError }: IconifyIconProps) {
  const [, redraw] = useReducer((draws: number) => draws + 1, 0);
  const fail = useEffectEvent((error: unknown) => onError?.(error));
  const icon = iconLibrary.peek(collection, name);
  const isAtHand = icon !== undefined;
  useEffect(() => {
    if (isAtHand) return undefined;
    let isShown = true;
    iconLibrary.find(collection, name).then(
      () => isShown && redraw(),
      (error: unknown) => isShown && fail(error),
    );
    return () => {
      isShown = false;
    };
  }, [collection, name, isAtHand]);
  const { body = "", width = 1, height = 1 } = icon ?? {};
  return (
    <svg
      className={clsx(styles.icon, className)}
      viewBox={`0 0 ${width} ${height}`}
      // As a style, "currentColor" would be that of what lies around the icon.
      style={{ color: color === "currentColor" ? undefined : color }}
      aria-hidden
      // In the document itself it is drawn ten times as fast as an image of its own.
      dangerouslySetInnerHTML={{ __html: body }}
    />
  );
}
