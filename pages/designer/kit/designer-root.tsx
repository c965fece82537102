/*
 * Wraps a designer and shows one tooltip at a time for whatever lies inside, by listening to
 * events that bubble up to its `<div>`. Pointer and keyboard focus lead to `show`, which waits
 * before it sets `owner`; presses, keys, blur and leaving lead to `hide`.
 */
import clsx from "clsx";
import { type ComponentProps, type SyntheticEvent, useEffect, useRef, useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { Bubble } from "#/pages/kit/tooltip";
import { tooltipOf } from "./tooltip-props";
import styles from "./designer-theme.module.css";

const delay = /Mac/.test(navigator.platform) ? 150 : 50;

/** The element around all that belongs to one designer: its look, and the tooltips of everything inside. */
export function DesignerRoot({ className, children, ...root }: ComponentProps<"div">) {
  const [owner, setOwner] = useState<Element>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const element = useRef<HTMLDivElement>(null);
  // Many texts count once their field is left, and when the page goes nobody leaves it.
  useEffect(() => {
    // Blurring the focused field makes it run its usual handlers for being left, while the page
    // can still do so.
    const leaveField = () => element.current!.querySelector<HTMLElement>(":focus")?.blur();
    addEventListener("pagehide", leaveField);
    return () => removeEventListener("pagehide", leaveField);
  }, []);

  // Moving within the owner of the open tooltip changes nothing. Moving to another one hides the
  // old tooltip at once and starts the delay; each further event before it ends starts it again.
  // Clearing the timer first keeps an earlier target from appearing late.
  function show(event: SyntheticEvent): void {
    const next = tooltipOf(event.target as Element)?.owner;
    clearTimeout(timer.current);
    if (next === owner) return;
    setOwner(undefined);
    if (next) timer.current = setTimeout(() => setOwner(next), delay);
  }

  function hide(): void {
    clearTimeout(timer.current);
    setOwner(undefined);
  }

  // Looked up again at each render, so an open tooltip follows its owner's current label and side.
  const tooltip = owner && tooltipOf(owner);
  return (
    <div
      ref={element}
      className={clsx(designerClasses.root, styles.designer, className)}
      onPointerOver={show}
      onPointerLeave={hide}
      onPointerDownCapture={hide}
      onKeyDownCapture={hide}
      onFocus={(event) => event.target.matches(":focus-visible:not(input, textarea)") && show(event)}
      onBlur={hide}
      {...root}
    >
      {children}
      {tooltip && (
        <Bubble anchor={tooltip.owner} side={tooltip.side}>
          {tooltip.label && shownLine(tooltip.label)}
        </Bubble>
      )}
    </div>
  );
}
