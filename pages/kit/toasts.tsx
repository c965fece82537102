/*
 * Draws the list in `toasts$` into the body through a portal, and each line takes its own toast
 * out of that list when its time is up. A later toast with the same key keeps the line mounted,
 * but it is a new object, so its time starts afresh.
 */
import { useEffect, useState } from "react";
import { createPortal } from "react-dom";
import { shownLine } from "#/base/foreign-text/shown-line";
import { noticeIcons } from "./notice-icons";
import { type Toast, toasts$ } from "./toast";
import { useValue } from "./use-value";
import styles from "./toasts.module.css";

/** Shows what `toast` is given, above everything else. */
export function Toasts() {
  const toasts = useValue(toasts$);
  return createPortal(
    <div className={styles.toasts} aria-live="polite">
      {toasts.map((toast) => (
        <Line key={toast.key} toast={toast} />
      ))}
    </div>,
    document.body,
  );
}

/** It waits while somebody reads it closely or is about to press what is in it. */
function Line({ toast }: { readonly toast: Toast }) {
  const [isHeld, setHeld] = useState(false);
  useEffect(() => {
    // The hold ends the running timer, and letting go starts a full one: a toast of 3 seconds that
    // is held after 2 stays another 3 once released.
    if (isHeld) return;
    // Compares the object and not the key, so that this timer can't take away a later toast that
    // has the same key.
    const leave = () => toasts$.set(toasts$.peek().filter((shown) => shown !== toast));
    const timer = setTimeout(leave, toast.seconds * 1000);
    return () => clearTimeout(timer);
  }, [toast, isHeld]);
  return (
    <div
      role={toast.tone === "danger" ? "alert" : undefined}
      data-tone={toast.tone}
      className={styles.toast}
      onPointerEnter={() => setHeld(true)}
      onPointerLeave={() => setHeld(false)}
      onFocus={() => setHeld(true)}
      onBlur={() => setHeld(false)}
    >
      <i className={noticeIcons[toast.tone]} aria-hidden />
      <div>{typeof toast.content === "string" ? shownLine(toast.content) : toast.content}</div>
    </div>
  );
}
