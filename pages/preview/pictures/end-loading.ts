/**
 * Answers what to call when an image from outside goes. Some pictures never end, and a browser holds all that has come of
 * them, also when their image is long gone.
 */
export function endLoading(image: HTMLImageElement): () => void {
  return () => {
    if (image.complete) return;
    // It may only be on its way to another place.
    setTimeout(() => {
      if (!image.isConnected && !image.complete) image.removeAttribute("src");
    });
  };
}
