/** Each takes the browser a millisecond to copy, and to draw again. */
export const mostCopiedFormulas = 150;

/**
 * Lets a copied text hold the sources of its formulas. Their signs stand in places of their own, so the browser would copy
 * each on a line, in an order that nobody reads.
 */
export function copySources({ defaultPrevented }: ClipboardEvent): void {
  const selection = getSelection();
  if (defaultPrevented || !selection?.rangeCount) return;
  const range = selection.getRangeAt(0);
  const drawn = [...document.querySelectorAll<HTMLElement>(".katex")].filter((formula) =>
    range.intersectsNode(formula),
  );
  const isWithinOne = drawn.some((formula) => formula.contains(range.commonAncestorContainer));
  if (drawn.length === 0 || drawn.length > mostCopiedFormulas || isWithinOne) return;
  if (drawn[0]!.contains(range.startContainer)) range.setStartBefore(drawn[0]!);
  if (drawn.at(-1)!.contains(range.endContainer)) range.setEndAfter(drawn.at(-1)!);

  const scrolled = scrolledAround(range.commonAncestorContainer);
  const sources = drawn.map((formula) => {
    const source = document.createElement("span");
    const mark = formula.closest(".katex-display") ? "$$" : "$";
    source.textContent = `${mark}${formula.querySelector("annotation")?.textContent}${mark}`;
    formula.before(source);
    formula.style.display = "none";
    return source;
  });
  // The browser copies as soon as all have heard of it, and draws after that.
  requestAnimationFrame(() => {
    for (const source of sources) source.remove();
    for (const formula of drawn) formula.style.display = "";
    for (const [element, top] of scrolled) if (element.scrollTop !== top) element.scrollTop = top;
  });
}

/** Where those elements stand that may move while their content is shorter. */
function scrolledAround(node: Node): readonly (readonly [Element, number])[] {
  const scrolled: [Element, number][] = [];
  let element = node instanceof Element ? node : node.parentElement;
  for (; element; element = element.parentElement) {
    if (element.scrollTop !== 0) scrolled.push([element, element.scrollTop]);
  }
  return scrolled;
}
