import { type RefObject, useEffect, useEffectEvent, useState } from "react";

/**
 * Takes files that are dropped on an element, which `onDrop` must read before it answers. Tells whether some are held over
 * it. `isOther` knows what else is dragged like a file, such as a picture of the page.
 */
export function useFileDrop(
  area: RefObject<HTMLElement | null>,
  onDrop: (dropped: DataTransfer) => void,
  isOther: (dragged: DataTransfer) => boolean = () => false,
): boolean {
  const [isFileOver, setIsFileOver] = useState(false);
  const take = useEffectEvent(onDrop);
  const carriesFiles = useEffectEvent(
    ({ dataTransfer }: DragEvent) => dataTransfer!.types.includes("Files") && !isOther(dataTransfer!),
  );

  useEffect(() => {
    const element = area.current;
    if (!element) return;
    const listening = new AbortController();
    const { signal } = listening;
    element.addEventListener(
      "dragover",
      (event) => {
        if (!carriesFiles(event)) return;
        event.preventDefault();
        event.dataTransfer!.dropEffect = "copy";
        setIsFileOver(true);
      },
      { signal },
    );
    element.addEventListener(
      "dragleave",
      ({ relatedTarget }) => {
        if (!element.contains(relatedTarget as Node | null)) setIsFileOver(false);
      },
      { signal },
    );
    element.addEventListener(
      "drop",
      (event) => {
        setIsFileOver(false);
        if (!carriesFiles(event)) return;
        event.preventDefault();
        take(event.dataTransfer!);
      },
      { signal },
    );
    return () => listening.abort();
  }, [area]);

  return isFileOver;
}
