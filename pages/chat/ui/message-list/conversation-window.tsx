import {
  type ClipboardEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
  type WheelEvent,
} from "react";
import { LongList, type LongListHandle } from "#/pages/kit/long-list/long-list";
import { mostCopiedFormulas } from "#/pages/preview/markdown/formulas/copy-formulas";
import { type ConversationRow } from "../../render/conversation-rows";
import { useMessageContext } from "../../render/message-context";
import { MessageRow } from "../../render/message-row";
import { wholeTextOfRow } from "../../render/row-text";
import { SelectedConversation } from "./selected-conversation";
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
  /** Selects the conversation without the page around it. */
  readonly selectAll: () => void;
}

/** A longer way is cut short: nobody reads what flies past. */
const longestGlide = 3000;

/** A longer conversation is drawn only where one reads it. */
const longestWhole = 200;

/** The browser takes seconds to copy more letters with their looks. */
const longestWithLooks = 100_000;

const drawRow = (row: ConversationRow) => <MessageRow row={row} />;

/** The rows of a conversation, which one reads from their end. */
export function ConversationWindow({ label, rows, onScroll, children, ref }: ConversationWindowProps) {
  const { isRunning$, toHostPaths$ } = useMessageContext();
  const list = useRef<LongListHandle>(null);
  useImperativeHandle(ref, () => {
    const { window } = list.current!;
    return {
      scrollByPages: (pages) => window.scrollBy({ top: pages * window.clientHeight }),
      jumpToEnd: () => window.scrollTo({ top: 0 }),
      glideToEnd: () => glideToEnd(window),
      selectAll,
    };
  });

  const [whole] = useState(() => new SelectedConversation());
  const wholeText = () =>
    rows
      .map(({ bubbles$ }) => wholeTextOfRow(bubbles$.peek(), toHostPaths$.peek()))
      .filter(Boolean)
      .join("\n\n");

  function selectAll(): void {
    const { window } = list.current!;
    if (wholeText().length > longestWithLooks) whole.select(window);
    else getSelection()!.selectAllChildren(window);
  }

  function selectByKey(event: KeyboardEvent<HTMLElement>): void {
    if (!isSelectAll(event) || (event.target as Element).closest("input, textarea")) return;
    selectAll();
    event.preventDefault();
  }

  /** The menu, and the keys beside the conversation, select all of the page. */
  const selectPage = useEffectEvent((event: Event) => {
    if (event.defaultPrevented || event.target !== document.body || wholeText().length <= longestWithLooks)
      return;
    event.preventDefault();
    whole.select(list.current!.window);
  });
  useEffect(() => {
    const select = (event: Event) => selectPage(event);
    document.addEventListener("selectstart", select);
    return () => document.removeEventListener("selectstart", select);
  }, []);

  /** Where all of a long conversation is selected, its text is copied, also of those rows that aren't drawn. */
  function copyAll(event: ClipboardEvent<HTMLElement>): void {
    const { currentTarget: window } = event;
    const range = getSelection()!.getRangeAt(0);
    const isAll =
      whole.isSelected ||
      [0, window.childNodes.length].every((place) => range.comparePoint(window, place) === 0);
    if (!isAll) return;
    const text = wholeText();
    const isDrawn = window.querySelectorAll("article").length === rows.length;
    const hasFewFormulas = window.querySelectorAll(".katex").length <= mostCopiedFormulas;
    if (isDrawn && hasFewFormulas && text.length <= longestWithLooks) return;
    event.clipboardData.setData("text/plain", text);
    event.preventDefault();
  }

  /** While the list grows, its end would move away from a wheel that is about to reach it, and hold one that leaves it. */
  function moveByWheel({ deltaY, currentTarget: window }: WheelEvent<HTMLElement>): void {
    if (deltaY > 0 && deltaY >= -window.scrollTop) window.scrollTop = 0;
    const last = window.querySelector<HTMLElement>("[data-key]:last-child");
    if (deltaY < 0 && last && isRunning$.peek()) holdHeight(last, window);
  }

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
      wholeUpTo={longestWhole}
      header={<div className={styles.beginning} />}
      onScroll={(distance) => {
        if (whole.isSelected) whole.select(list.current!.window);
        onScroll(distance);
      }}
      onClick={holdUnfolding}
      onKeyDown={selectByKey}
      onCopy={copyAll}
      onWheel={moveByWheel}
    >
      {children}
    </LongList>
  );
}

export const isSelectAll = ({ key, ctrlKey, metaKey }: KeyboardEvent): boolean =>
  key === "a" && (ctrlKey || metaKey);

/** So long a notch of the wheel moves the list. */
const notchMs = 300;
const releases = new WeakMap<HTMLElement, ReturnType<typeof setTimeout>>();

/** Where a row grows, the browser moves the list to keep the reader's place, and forgets where the wheel was taking it. */
function holdHeight(row: HTMLElement, window: HTMLElement): void {
  clearTimeout(releases.get(row));
  const held = row.offsetHeight;
  Object.assign(row.style, { height: `${held}px`, overflow: "clip" });
  const release = () => {
    Object.assign(row.style, { height: "", overflow: "" });
    // The browser keeps no place where the height was given.
    if (window.scrollTop < 0) window.scrollTop -= row.offsetHeight - held;
  };
  releases.set(row, setTimeout(release, notchMs));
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
  const head = (target as Element).closest('[aria-expanded="false"], details:not([open]) > summary');
  if (!head || window.scrollTop < 0) return;
  const { top } = head.getBoundingClientRect();
  requestAnimationFrame(() => {
    if (head.isConnected) window.scrollBy({ top: head.getBoundingClientRect().top - top });
  });
}
