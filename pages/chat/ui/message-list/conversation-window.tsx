import {
  type MouseEvent,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useRef,
  type WheelEvent,
} from "react";
import { LongList, type LongListHandle } from "#/pages/kit/long-list/long-list";
import { type ConversationRow } from "../../render/conversation-rows";
import { MessageRow } from "../../render/message-row";
import styles from "./conversation-window.module.css";

interface ConversationWindowProps {
  readonly label: string;
  readonly rows: readonly ConversationRow[];
  /** Hears how far the window is from the end, in pixels. */
  readonly onScroll: (distance: number) => void;
  /** Stands behind the last row. */
  readonly children?: ReactNode;
  readonly ref?: Ref<ConversationWindowHandle>;
}

export interface ConversationWindowHandle {
  /** Moves by so many heights of the window, towards the end when it is above 0. */
  readonly scrollByPages: (pages: number) => void;
  readonly jumpToEnd: () => void;
  readonly glideToEnd: () => void;
}

/** A longer way is cut short: nobody reads what flies past. */
const longestGlide = 3000;

const drawRow = (row: ConversationRow) => <MessageRow row={row} />;

/** The rows of a conversation, which one reads from their end. */
export function ConversationWindow({ label, rows, onScroll, children, ref }: ConversationWindowProps) {
  const list = useRef<LongListHandle>(null);
  useImperativeHandle(ref, () => {
    const { window } = list.current!;
    return {
      scrollByPages: (pages) => window.scrollBy({ top: pages * window.clientHeight }),
      jumpToEnd: () => window.scrollTo({ top: 0 }),
      glideToEnd: () => glideToEnd(window),
    };
  }, []);
  return (
    <LongList
      ref={list}
      role="region"
      aria-label={label}
      className={styles.window}
      start="bottom"
      rows={rows}
      drawRow={drawRow}
      heightGuess={160}
      header={<div className={styles.beginning} />}
      onScroll={onScroll}
      onClick={holdUnfolding}
      onWheel={reachEnd}
    >
      {children}
    </LongList>
  );
}

/** While the list grows, its end would move away from a wheel that is about to reach it. */
function reachEnd({ deltaY, currentTarget: window }: WheelEvent<HTMLElement>): void {
  if (deltaY > 0 && deltaY >= -window.scrollTop) window.scrollTop = 0;
}

/** The browser's own glide would end where the end was when it began, and it may move on. */
function glideToEnd(window: HTMLElement): void {
  const isMoving = !matchMedia("(prefers-reduced-motion: reduce)").matches;
  const interruption = new AbortController();
  window.addEventListener("wheel", () => interruption.abort(), interruption);
  window.scrollTop = isMoving ? Math.max(window.scrollTop, -longestGlide) : 0;
  const glide = () => {
    if (interruption.signal.aborted) return;
    window.scrollTop = Math.ceil(window.scrollTop * 0.8);
    if (window.scrollTop < 0) requestAnimationFrame(glide);
    else interruption.abort();
  };
  glide();
}

/** What unfolds at the end of the list would push its own head away. */
function holdUnfolding({ target, currentTarget: window }: MouseEvent<HTMLElement>): void {
  const head = (target as Element).closest('[aria-expanded="false"]');
  if (!head || window.scrollTop < 0) return;
  const { top } = head.getBoundingClientRect();
  requestAnimationFrame(() => {
    if (head.isConnected) window.scrollBy({ top: head.getBoundingClientRect().top - top });
  });
}
