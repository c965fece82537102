/**
 * Stands for the selection of a whole conversation that is too long for it: browsers lay out all that is selected, which
 * takes them seconds. Only what one sees is, and follows the window.
 */
export class SelectedConversation {
  #selected: Range | undefined;

  /** It lasts until the user selects something else. */
  get isSelected(): boolean {
    const selection = getSelection()!;
    const own = this.#selected;
    if (!own || selection.rangeCount === 0) return false;
    const range = selection.getRangeAt(0);
    return [Range.START_TO_START, Range.END_TO_END].every(
      (ends) => range.startContainer.isConnected && range.compareBoundaryPoints(ends, own) === 0,
    );
  }

  select(window: HTMLElement): void {
    const range = new Range();
    range.setStartBefore(edgeInSight(window, (children, isInSight) => children.find(isInSight)));
    range.setEndAfter(edgeInSight(window, (children, isInSight) => children.findLast(isInSight)));
    const selection = getSelection()!;
    selection.removeAllRanges();
    selection.addRange(range);
    this.#selected = range.cloneRange();
  }
}

type Choose = (children: Element[], isInSight: (child: Element) => boolean) => Element | undefined;

/** The smallest element at an edge of the window that holds words of its own. */
function edgeInSight(window: HTMLElement, choose: Choose): Element {
  const { top, bottom } = window.getBoundingClientRect();
  const isInSight = (element: Element): boolean => {
    const box = element.getBoundingClientRect();
    // One that only names what it holds has no box of its own.
    if (element.getClientRects().length === 0) return [...element.children].some(isInSight);
    return box.height > 0 && box.bottom > top && box.top < bottom;
  };
  let edge = choose([...window.children], isInSight) ?? window.firstElementChild!;
  for (;;) {
    const hasWords = [...edge.childNodes].some((node) => node instanceof Text && node.data.trim());
    const next = hasWords ? undefined : choose([...edge.children], isInSight);
    if (!next) return edge;
    edge = next;
  }
}
