/*
 * Listens on one element for dragged files, hands dropped ones to the caller and answers whether
 * some are held over it. Drags without files, and images of the page itself, are passed over.
 */
import { type RefObject, useEffect, useEffectEvent, useState } from "react";
import { hasImageReferenceDrag } from "../../data/image-reference-drag";

/** Takes files that are dropped on an element. Answers whether some are held over it. */
export function useFileDrop(
  area: RefObject<HTMLElement | null>,
  onDrop: (files: readonly File[]) => void,
): boolean {
  const [isFileOver, setIsFileOver] = useState(false);
  // Calls the latest `onDrop` without binding the listeners again.
  const take = useEffectEvent(onDrop);

  useEffect(() => {
    const element = area.current;
    if (!element) return;
    const listening = new AbortController();
    const { signal } = listening;
    element.addEventListener(
      "dragover",
      (event) => {
        if (!carriesFiles(event)) return;
        // Without this the browser refuses the drop.
        event.preventDefault();
        event.dataTransfer!.dropEffect = "copy";
        setIsFileOver(true);
      },
      { signal },
    );
    element.addEventListener(
      "dragleave",
      ({ relatedTarget }) => {
        // Moving onto a child fires `dragleave`, too. Outside the window `relatedTarget` is null,
        // which counts as gone.
        if (!element.contains(relatedTarget as Node | null)) setIsFileOver(false);
      },
      { signal },
    );
    element.addEventListener(
      "drop",
      (event) => {
        // No `dragleave` follows a drop, so the mark is cleared here, whatever was dropped.
        setIsFileOver(false);
        if (!carriesFiles(event)) return;
        event.preventDefault();
        take([...event.dataTransfer!.files]);
      },
      { signal },
    );
    return () => listening.abort();
  }, [area]);

  return isFileOver;
}

/** An image of the page, too, is dragged as a file. */
function carriesFiles({ dataTransfer }: DragEvent): boolean {
  return dataTransfer!.types.includes("Files") && !hasImageReferenceDrag(dataTransfer!);
}
