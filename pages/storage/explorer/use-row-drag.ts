import { type PointerEvent, useEffect, useRef, useState } from "react";
import { type FileEntry, isFolder } from "../data/file-entry";
import type { ExplorerStore } from "./explorer-store";

interface DropTarget {
  readonly path: string;
  readonly box: DOMRect;
  /** It is no row, and so small that the card would hide it. */
  readonly isSmall: boolean;
}

export interface RowDrag {
  readonly x: number;
  readonly y: number;
  /** The folder that would take what is dragged, and where it stands in the list or above. */
  readonly target?: DropTarget | undefined;
}

/** A shorter way is a click. */
const leastDistance = 5;

/** Drags the chosen rows over the list. `onDrop` hears of the folder on which they are let go. */
export function useRowDrag(store: ExplorerStore, onDrop: (folder: string) => void) {
  const [drag, setDrag] = useState<RowDrag>();
  const listening = useRef<AbortController>(undefined);
  useEffect(() => () => listening.current?.abort(), []);

  /** A row that takes what is dragged, or a folder on the way to the one that is shown. */
  function folderAt(element: Element | undefined): string | undefined {
    const under = entryOf(store, element);
    if (!under) return (element as HTMLElement | undefined)?.dataset["taker"];
    const takes = isFolder(under) && under.movingTo === undefined && !store.selectedFileMap.peek(under.key);
    return takes ? under.key : undefined;
  }

  function begin(event: PointerEvent): void {
    const pressed = event.target as Element;
    const row = entryOf(store, pressed.closest(rows));
    if (event.button !== 0 || !row || pressed.closest("input, button, [aria-disabled=true]")) return;
    const from = { x: event.clientX, y: event.clientY };
    const chosen = store.selectedFileMap;
    let current: RowDrag | undefined;
    listening.current = new AbortController();
    const { signal } = listening.current;
    const end = () => {
      listening.current!.abort();
      setDrag(undefined);
    };
    const move = ({ clientX: x, clientY: y }: globalThis.PointerEvent) => {
      if (!current) {
        if (Math.hypot(x - from.x, y - from.y) < leastDistance) return;
        if (!chosen.peek(row.key)) chosen.replace([[row.key, row]]);
      }
      const element = document.elementsFromPoint(x, y).find((each) => each.matches(`${rows}, ${takers}`));
      const path = folderAt(element);
      const target =
        path && element
          ? { path, box: element.getBoundingClientRect(), isSmall: element.matches(takers) }
          : undefined;
      setDrag((current = { x, y, target }));
    };
    const drop = () => {
      end();
      if (current?.target) onDrop(current.target.path);
    };
    const giveUp = (pressedKey: KeyboardEvent) => {
      if (!current || pressedKey.key !== "Escape") return;
      pressedKey.stopPropagation(); // the dialog stays
      end();
    };
    addEventListener("pointermove", move, { signal });
    addEventListener("pointerup", drop, { signal });
    addEventListener("pointercancel", end, { signal });
    addEventListener("keydown", giveUp, { signal, capture: true });
  }

  return { drag, begin };
}

const rows = "[data-key]";
const takers = "[data-taker]";

function entryOf(store: ExplorerStore, row: Element | null | undefined): FileEntry | undefined {
  const key = (row as HTMLElement | null | undefined)?.dataset["key"];
  return store.$.files$.peek().find((entry) => entry.key === key);
}
