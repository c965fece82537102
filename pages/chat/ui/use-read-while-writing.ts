import { type KeyboardEvent, type MouseEvent, type RefObject, useRef } from "react";
import { type ConversationWindowHandle, isSelectAll } from "./message-list/conversation-window";

/**
 * Lets one scroll, select and copy the messages of a list without leaving the field in its foot. Answers that field, and what
 * the element around both needs.
 */
export function useReadWhileWriting(
  list: RefObject<ConversationWindowHandle | null>,
  foot: RefObject<HTMLElement | null>,
) {
  const field = () => foot.current!.querySelector("textarea");
  const clicked = useRef<Range>(undefined);
  /** One has selected the messages from the field, and not gone elsewhere since. */
  const isWriting = useRef(false);

  /** One can read back while one writes, and select what one reads while the field is empty. */
  function reachMessages(event: KeyboardEvent): void {
    if (event.target !== field()) return returnByKey(event);
    const pages = { PageUp: -0.9, PageDown: 0.9 }[event.key];
    if (pages !== undefined) list.current?.scrollByPages(pages);
    else if (isSelectAll(event) && field()!.value === "" && list.current) {
      list.current.selectAll();
      isWriting.current = true;
    } else {
      // What is selected elsewhere would get what one writes, and take nothing.
      const isSelectedElsewhere = !getSelection()!.isCollapsed;
      if (isSelectedElsewhere && (isPaste(event) || isLetter(event))) field()!.setSelectionRange(0, 0);
      return;
    }
    event.preventDefault();
  }

  /** Selected messages may have the focus. What one has copied there is often for the next question. */
  function returnByKey(event: KeyboardEvent): void {
    const [target, column] = [event.target as Element, event.currentTarget];
    const isInside = column.contains(target) && !target.closest("input, textarea, [contenteditable]");
    if (isInside && (isPaste(event) || (isWriting.current && isLetter(event)))) field()?.focus();
  }

  /** A click that does nothing else lets one write on. */
  function returnToField({ target, currentTarget, nativeEvent }: MouseEvent): void {
    const isInside = currentTarget.contains(target as Element); // not in a dialog that a message has opened
    const isTouch = (nativeEvent as PointerEvent).pointerType === "touch"; // a keyboard would cover the messages
    const isUsed = (target as Element).closest(
      "a, button, input, textarea, label, summary, video, [role=button]",
    );
    const selection = getSelection()!;
    if (!isInside || isTouch || isUsed || !selection.isCollapsed) return;
    clicked.current = selection.rangeCount > 0 ? selection.getRangeAt(0) : undefined;
    field()?.focus();
  }

  /** A selection reaches from the last click to the one with Shift, though the field has had the focus in between. */
  function selectFromClick({ shiftKey, button, target }: MouseEvent): void {
    const begin = clicked.current;
    isWriting.current = false;
    const isInMessages = !foot.current!.contains(target as Element);
    if (!shiftKey || button !== 0 || !begin || !isInMessages || document.activeElement !== field()) return;
    getSelection()!.collapse(begin.startContainer, begin.startOffset);
  }

  return { field, onKeyDown: reachMessages, onMouseDown: selectFromClick, onClick: returnToField };
}

const isPaste = ({ key, ctrlKey, metaKey }: KeyboardEvent): boolean => key === "v" && (ctrlKey || metaKey);
const isLetter = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  key.length === 1 && !ctrlKey && !metaKey && !altKey;
