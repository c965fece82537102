import { type ReactNode, useMemo } from "react";
import { useFirstRows } from "./use-first-rows";

interface FirstRowsProps<Item> {
  readonly items: readonly Item[];
  /** Gives each item its key. */
  readonly draw: (item: Item, index: number) => ReactNode;
}

/** The rows of what may have thousands of parts. On a canvas all is in sight from far away. */
export function FirstRows<Item>({ items, draw }: FirstRowsProps<Item>) {
  const { length } = items;
  const [indexes, withMore] = useFirstRows(
    useMemo(() => Array.from({ length }, (_, index) => index), [length]),
  );
  return withMore(indexes.map((index) => draw(items[index]!, index)));
}
