import { type Document, isCollection, isNode, isPair, type Node, visit } from "yaml";

/**
 * The parser takes a comment that stands below an empty value for that value's own, though it speaks of what comes after
 * it. Here it gets back to its place, so that it stays when the value goes.
 */
export function returnComments(document: Document, text: string): void {
  if (!/:[ \t]*\r?\n\s*#/.test(text)) return;
  visit(document, {
    Scalar(_, scalar, path) {
      const { comment, range } = scalar;
      if (scalar.value !== null || !comment || !range) return;
      if (!/^[ \t]*\r?\n/.test(text.slice(range[0], range[2]))) return;
      const next = nodeAfter(scalar, path);
      if (next) {
        next.commentBefore = joined(comment, next.commentBefore);
        next.spaceBefore = scalar.spaceBefore === true;
      } else document.comment = joined(comment, document.comment);
      scalar.comment = null;
      scalar.spaceBefore = false;
    },
  });
}

/** What comes next in the file: a key, or an entry of a list. */
function nodeAfter(node: unknown, path: readonly unknown[]): Node | undefined {
  let child = node;
  for (const parent of path.toReversed()) {
    const items: readonly unknown[] = isCollection(parent) ? parent.items : [];
    const next = items[items.indexOf(child) + 1];
    const found = isPair(next) ? next.key : next;
    if (items.length > 0 && isNode(found)) return found;
    child = parent;
  }
  return undefined;
}

export function joined(...comments: readonly (string | null | undefined)[]): string {
  return comments.filter(Boolean).join("\n");
}
