import { type ComponentProps, useEffect, useImperativeHandle, useRef } from "react";
import { WatchedImage } from "#/pages/kit/watched-image";
import { endLoading } from "./end-loading";
import type { PictureLoading } from "./picture-loading";

interface PictureImageProps extends Omit<ComponentProps<"img">, "src" | "onLoad" | "onError"> {
  readonly picture: PictureLoading;
}

/** White in either theme, wherever the picture stands. */
const paper = { background: "#fff" };

/** The image of any picture that may come from outside. `usePictureLoading` finds out what it may show. */
export function PictureImage({ picture, ref, alt = "", style, ...image }: PictureImageProps) {
  const { source, needsPaper, onLoad, onError, onHold } = picture;
  const element = useRef<HTMLImageElement>(null);
  useImperativeHandle(ref, () => element.current!, []);
  useEffect(() => endLoading(element.current!), []);
  return (
    <WatchedImage
      {...image}
      ref={element}
      src={source}
      alt={alt}
      style={needsPaper ? { ...style, ...paper } : style}
      onLoad={onLoad}
      onHold={onHold}
      onError={onError}
    />
  );
}
