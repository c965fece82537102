/** Tells the height that the user gives to an element, from the moment at which they press on it until they let go. */
export function watchHeight(element: HTMLElement, onResize: (height: number) => void): void {
  let height = element.offsetHeight;
  const watcher = new ResizeObserver(() => {
    if (element.offsetHeight === height) return;
    height = element.offsetHeight;
    onResize(height);
  });
  watcher.observe(element);
  const stop = () => {
    watcher.disconnect();
    removeEventListener("pointerup", stop, true);
    removeEventListener("pointercancel", stop, true);
  };
  addEventListener("pointerup", stop, true);
  addEventListener("pointercancel", stop, true);
}
