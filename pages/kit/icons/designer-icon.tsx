import clsx from "clsx";
import { type ReactNode, useEffect, useState } from "react";
import { harmlessPictures, isHarmful } from "#/pages/client/harmless-pictures";
import { parseIconSpec } from "#/pages/client/icon-spec";
import { foreignPlace, nearbyPlace } from "#/pages/client/own-address";
import { leaveOutVast } from "#/pages/client/vast-pictures";
import { useLoaded } from "../use-loaded";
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

/** Whatever users and packages name as their icon. */
export function DesignerIcon({ src, className, fallback = null }: DesignerIconProps) {
  const [failed, setFailed] = useState<string>();
  const [vast, setVast] = useState<string>();
  if (!src || src === failed) return fallback;
  if (src.length > longestName && !src.startsWith("data:")) return fallback;
  if (nearbyPlace(src)) return fallback; // nobody is asked for an icon, and devices beside us do what they are asked
  const fail = () => setFailed(src);
  const spec = parseIconSpec(src);
  if (spec) return <IconifyIcon {...spec} className={className} onError={fail} />;
  if (isSingleEmoji(src)) return <i className={clsx(styles.icon, styles.emoji, className)}>{src}</i>;
  const image = { className: clsx(styles.icon, styles.picture, className), onError: fail };
  if (src === vast || isHarmful(src) || foreignPlace(src)) return <ForeignImage {...image} src={src} />;
  return (
    <img
      {...image}
      src={src}
      alt=""
      onLoad={({ currentTarget }) => leaveOutVast(currentTarget, src, () => setVast(src))}
    />
  );
}

interface ForeignImageProps {
  readonly src: string;
  readonly className: string;
  readonly onError: () => void;
}

function ForeignImage({ src, className, onError }: ForeignImageProps) {
  const { value, error } = useLoaded(harmlessPictures, src);
  useEffect(() => {
    if (error !== undefined) onError();
  });
  return value ? (
    <img src={value} alt="" className={className} onError={onError} />
  ) : (
    <i className={className} />
  );
}

/** The second form is for older signs, such as a sun, that are text or emoji as one likes. */
const singleEmoji = new RegExp(String.raw`^(\p{RGI_Emoji}|\p{Extended_Pictographic})$`, "v");

const isSingleEmoji = (text: string): boolean => singleEmoji.test(text);
