import type { ReactNode } from "react";
import { usePictureLoading } from "#/pages/preview/pictures/picture-loading";

interface CoverProps {
  readonly url: string | undefined;
  readonly alt?: string;
  readonly className?: string | undefined;
  /** Stands in for a picture that isn't there or can't be had. */
  readonly children: ReactNode;
}

/** The picture by which one knows something in a list. It loads when one is about to see it. */
export function Cover({ url = "", alt = "", className, children }: CoverProps) {
  const { status, source, onLoad, onError } = usePictureLoading(url);
  if (!url || status === "error") return children;
  return (
    <img
      ref={stopWhenGone}
      className={className}
      src={source}
      alt={alt}
      loading="lazy"
      decoding="async"
      onLoad={onLoad}
      onError={onError}
    />
  );
}

/** Browsers go on loading a picture that nobody sees any more, and hold up what one has left it for: a first question. */
const stopWhenGone = (picture: HTMLImageElement) => () => picture.removeAttribute("src");
