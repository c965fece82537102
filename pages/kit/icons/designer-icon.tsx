import clsx from "clsx";
import { type ComponentProps, type ReactNode, useEffect, useState } from "react";
import { parseIconSpec } from "#/pages/client/icon-spec";
import { foreignPlace, nearbyPlace } from "#/pages/client/own-address";
import { harmlessPictures, isHarmful, stillPictures } from "#/pages/client/pictures/harmless-pictures";
import { leaveOutVast } from "#/pages/client/pictures/vast-pictures";
import { isPublishedIcon } from "#/pages/client/published-icons";
import { useLoaded } from "../use-loaded";
import { WatchedImage } from "../watched-image";
import { IconifyIcon } from "./iconify-icon";
import styles from "./designer-icon.module.css";

interface DesignerIconProps {
  /** An icon spec, one emoji, or the address of a picture. */
  readonly src?: string;
  readonly className?: string;
  /** What stands there without an icon, and in place of one that can't be had. */
  readonly fallback?: ReactNode;
}

/** Longer than any name or address of an icon; one that holds the picture itself may be. */
const longestName = 10_000;

/** Whatever users, their assistant and packages name as an icon. Only what is published has its own elsewhere. */
export function DesignerIcon({ src, className, fallback = null }: DesignerIconProps) {
  const [failed, setFailed] = useState<string>();
  const [read, setRead] = useState<{ readonly src: string; readonly pictures: typeof harmlessPictures }>();
  if (!src || src === failed) return fallback;
  if (src.length > longestName && !src.startsWith("data:")) return fallback;
  if (nearbyPlace(src)) return fallback; // nobody is asked for an icon, and devices beside us do what they are asked
  const fail = () => setFailed(src);
  const spec = parseIconSpec(src);
  if (spec) return <IconifyIcon {...spec} className={className} onError={fail} />;
  if (isSingleEmoji(src)) return <i className={clsx(styles.icon, styles.emoji, className)}>{src}</i>;
  const isElsewhere = foreignPlace(src) !== undefined;
  if (isElsewhere && !isPublishedIcon(src)) return fallback;
  const isForeign = isHarmful(src) || isElsewhere;
  const pictures = read?.src === src ? read.pictures : isForeign ? harmlessPictures : undefined;
  const hold = () => setRead({ src, pictures: stillPictures });
  const image = {
    className: clsx(styles.icon, styles.picture, className),
    alt: "",
    decoding: "async" as const,
    onError: fail,
  };
  if (pictures) {
    const isHeld = pictures === stillPictures;
    const onHold = isHeld ? undefined : hold;
    return <ReadImage {...image} key={Number(isHeld)} src={src} pictures={pictures} onHold={onHold} />;
  }
  return (
    <WatchedImage
      {...image}
      src={src}
      onLoad={({ currentTarget }) =>
        leaveOutVast(currentTarget) && setRead({ src, pictures: harmlessPictures })
      }
      onHold={hold}
    />
  );
}

interface ReadImageProps extends ComponentProps<typeof WatchedImage> {
  readonly src: string;
  readonly pictures: typeof harmlessPictures;
  readonly onError: () => void;
}

/** A picture that is read before it is shown. */
function ReadImage({ src, pictures, ...image }: ReadImageProps) {
  const { value, error } = useLoaded(pictures, src);
  const { onError, className } = image;
  useEffect(() => {
    if (error !== undefined) onError();
  });
  return value ? <WatchedImage {...image} src={value} /> : <i className={className} />;
}

/** The second form is for older signs, such as a sun, that are text or emoji as one likes. */
const singleEmoji = new RegExp(String.raw`^(\p{RGI_Emoji}|\p{Extended_Pictographic})$`, "v");

const isSingleEmoji = (text: string): boolean => singleEmoji.test(text);
