import { type ComponentProps, useState } from "react";
import { movesByItself, watchMotion } from "#/pages/client/pictures/moving-pictures";

interface WatchedImageProps extends ComponentProps<"img"> {
  /** It moves, and so does too much else on the page: something still has to take its place. */
  readonly onHold: (() => void) | undefined;
}

/** An image that may move, from anywhere. */
export function WatchedImage({ src, onHold, onLoad, style, ...image }: WatchedImageProps) {
  const [seen, setSeen] = useState<string>();
  // The page would draw all that it holds itself before it hears that anything has loaded.
  const isUnseen = src !== undefined && src !== seen && onHold !== undefined && movesByItself(src);
  return (
    <img
      {...image}
      src={src}
      style={isUnseen ? { ...style, visibility: "hidden" } : style}
      onLoad={(event) => {
        onLoad?.(event);
        setSeen(src);
        const isLeftOut = !event.currentTarget.hasAttribute("src");
        if (src && onHold && !isLeftOut) watchMotion(event.currentTarget, src, onHold);
      }}
    />
  );
}
