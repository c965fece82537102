import { type ComponentProps, useState } from "react";
import { watchMotion } from "#/pages/client/pictures/moving-pictures";

interface WatchedImageProps extends ComponentProps<"img"> {
  /** It moves, and so does too much else on the page: something still has to take its place. */
  readonly onHold: (() => void) | undefined;
}

/** An image that may move, from anywhere. */
export function WatchedImage({ src, onHold, onLoad, onError, style, ...image }: WatchedImageProps) {
  const [seen, setSeen] = useState<string>();
  // Until then nobody knows what it costs to draw, and browsers draw at once what they have of a picture that is on its way:
  // they show nothing else in that time. Later it may come after what is around it.
  const isUnseen = src !== undefined && src !== seen && onHold !== undefined;
  return (
    <img
      {...image}
      src={src}
      style={isUnseen ? { ...style, visibility: "hidden" } : style}
      onLoad={(event) => {
        onLoad?.(event);
        const image = event.currentTarget;
        const isLeftOut = !image.hasAttribute("src");
        const show = () => setSeen(src);
        if (src && onHold && !isLeftOut) watchMotion(image, src, { hold: onHold, show });
        else show();
      }}
      onError={(event) => {
        onError?.(event);
        setSeen(src); // its name stands there
      }}
    />
  );
}
